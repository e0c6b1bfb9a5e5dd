/*
 * Runs one plug-in from the command line. The words become a YArguments, and Run then takes the
 * plug-in through the steps that were asked for: restore a state, set parameters, list them, play
 * a file, show the editor, save the state. This sequence is fixed and doesn't follow the order of
 * the options. An error in any step is an exception that skips the later steps and ends in main,
 * which prints its text and returns 1.
 */
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <sstream>

#include "core/YException.h"
#include "tools/host/YFilePlayer.h"
#include "tools/host/YHostWindow.h"
#include "tools/host/YLivePlayer.h"
#include "tools/host/YParameterSetting.h"

namespace {

// Also the table of options that take a value: ReadArguments looks in this text for two spaces,
// the option and a space. A new one is accepted as soon as its line stands here, and other spacing
// makes an option unknown.
constexpr char kUsage[] =
    R"(Plays an audio file through a plug-in, as a host does.

quellform-host PLUGIN [INPUT OUTPUT] [OPTION]...

PLUGIN is a library (.so) or a VST 3 bundle (.vst3).
  --vst2, --vst3          which format of a library that has both
  --block FRAMES          how many samples the plug-in gets at a time (512)
  --load-state FILE       restores what --save-state wrote
  --set "NAME=TEXT"       sets a parameter, as in "Threshold=-30 dB"; an ending of its name is enough
  --list                  shows all parameters with their values
  --midi "TIME BYTES"     sends a message, as in "1.5 90 3C 7F" for a note after one and a half seconds
  --save-state FILE       keeps the plug-in's state, after playing
  --window SOUND          shows the plug-in's editor while the sound plays, until you close it
)";

struct YArguments {
    std::vector<std::string> files;
    std::multimap<std::string, std::string> options;

    // Gives an empty string for a missing option, so callers can't tell it from an empty value.
    // Options that may come several times need equal_range, as find may return any one of them.
    std::string Get(const std::string& option) const {
        const auto found = options.find(option);
        return found == options.end() ? std::string() : found->second;
    }
};

YArguments ReadArguments(std::vector<std::string> words) {
    YArguments arguments;
    for (std::size_t i = 0; i < words.size(); i++) {
        const std::string& word = words[i];
        if (!word.starts_with("--")) {
            arguments.files.push_back(word);
        } else if (word == "--vst2" || word == "--vst3" || word == "--list") {
            // These take no value. The text is a filler, as only their presence is asked for.
            arguments.options.emplace(word, "yes");
        } else if (std::string(kUsage).find("  " + word + " ") == std::string::npos) {
            throw YException(YFormat(u"There is no option {0}.", word));
        } else if (i + 1 == words.size()) {
            throw YException(YFormat(u"{0} needs a value.", word));
        } else {
            arguments.options.emplace(word, words[++i]);
        }
    }
    return arguments;
}

template <class Number>
Number ReadNumber(const std::string& text, auto... format) {
    Number number{};
    const char* end = text.data() + text.size();
    // Both checks are needed: "512x" is read but stops before the end, while "1FF" as a
    // hexadecimal byte is read to its end, and only the error code tells that it doesn't fit.
    // Empty text also fails by its error code.
    if (const auto result = std::from_chars(text.data(), end, number, format...);
        result.ptr != end || result.ec != std::errc())
        throw YException(YFormat(u"\"{0}\" is no number here.", text));
    return number;
}

std::vector<std::byte> ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw YException(YFormat(u"{0} can't be read.", path));
    const std::string content(std::istreambuf_iterator<char>(file), {});
    const auto* bytes = reinterpret_cast<const std::byte*>(content.data());
    return {bytes, bytes + content.size()};
}

void WriteFile(const std::string& path, std::span<const std::byte> bytes) {
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    // A failed opening or writing leaves the stream in a failed state, so this one check after the
    // flush covers them all.
    if (!file.flush())
        throw YException(YFormat(u"{0} can't be written.", path));
}

std::unique_ptr<YHostedPlugin> LoadPlugin(const YArguments& arguments) {
    std::optional<YPluginFormat> format;
    if (arguments.options.contains("--vst2"))
        format = YPluginFormat::Vst2;
    // Tested last, so it wins when both are given. With neither, format stays empty and Load gets
    // no preference.
    if (arguments.options.contains("--vst3"))
        format = YPluginFormat::Vst3;
    return YHostedPlugin::Load(arguments.files.at(0), format);
}

void AddMidi(YFilePlayer& player, const std::string& argument) {
    std::istringstream words(argument);
    std::string word;
    words >> word;
    const auto seconds = ReadNumber<double>(word);
    std::vector<std::uint8_t> message;
    // From "1.5 90 3C 7F" the time is 1.5 and the message is 144, 60, 127.
    while (words >> word)
        message.push_back(ReadNumber<std::uint8_t>(word, 16));
    player.AddMidi(seconds, message);
}

// Shows the share that is done, once a job has taken a second.
void ShowProgress(double share, std::chrono::steady_clock::time_point start) {
    static const bool onTerminal = isatty(STDERR_FILENO);
    static int shown = 0;
    const int percent = static_cast<int>(share * 100);
    // A terminal gets each new percent, anything else steps of at least ten: after 37, the next
    // line comes at 47 or later. shown lives as long as the process, which suits a run that plays
    // one file.
    if (percent < shown + (onTerminal ? 1 : 10) || std::chrono::steady_clock::now() - start < std::chrono::seconds(1))
        return;
    shown = percent;
    std::cerr << (onTerminal ? "\r" : "") << percent << " %" << (onTerminal && percent < 100 ? "" : "\n") << std::flush;
}

YString LevelText(const YLevelMeter& level) {
    return std::isfinite(level.GetPeak()) ? YFormat(u"peak {0;.1} dB, mean {1;.1} dB", level.GetPeak(), level.GetMean())
                                          : u"silence";
}

void Play(YHostedPlugin& plugin, const YArguments& arguments) {
    YFilePlayer player(plugin);
    if (const std::string block = arguments.Get("--block"); !block.empty())
        player.SetBlockSize(ReadNumber<int>(block));
    const auto [first, end] = arguments.options.equal_range("--midi");
    for (auto midi = first; midi != end; midi++)
        AddMidi(player, midi->second);

    const auto start = std::chrono::steady_clock::now();
    player.SetProgress([start](double share) { ShowProgress(share, start); });
    player.Play(arguments.files[1], arguments.files[2]);
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    std::cout << YFormat(u"{0;.1} seconds of sound in {1;.2} seconds, latency {2} samples\n", player.GetSeconds(),
                         taken.count(), plugin.GetLatency())
              << "before: " << LevelText(player.GetLevelBefore()) << "\n"
              << "after:  " << LevelText(player.GetLevelAfter()) << "\n";
}

void ShowEditor(YHostedPlugin& plugin, const std::string& sound) {
    const YLivePlayer player(plugin, sound);
    if (!player.IsAudible())
        std::cerr << "There is no sound output: it plays silently.\n";
    YHostWindow window(plugin.GetEditor(), plugin.GetName());
    while (window.Serve()) {
    }
}

void Run(const YArguments& arguments) {
    const std::unique_ptr<YHostedPlugin> plugin = LoadPlugin(arguments);
    std::cout << plugin->GetName() << "\n";
    if (const std::string state = arguments.Get("--load-state"); !state.empty())
        plugin->LoadState(ReadFile(state));
    // Comes after the state, so that a setting overrides what was restored. Equal keys keep their
    // order in the multimap, so of two settings for one parameter the later is applied last.
    const auto [first, end] = arguments.options.equal_range("--set");
    for (auto setting = first; setting != end; setting++)
        YParameterSetting::Parse(setting->second).Apply(*plugin);
    if (arguments.options.contains("--list"))
        for (int i = 0; i < plugin->GetParameterCount(); i++)
            std::cout << "  " << plugin->GetParameterName(i) << " = " << plugin->GetParameterText(i) << "\n";
    if (arguments.files.size() == 3)
        Play(*plugin, arguments);
    if (const std::string sound = arguments.Get("--window"); !sound.empty())
        ShowEditor(*plugin, sound);
    // Comes last, so the state is taken after playing and after the editor has closed.
    if (const std::string state = arguments.Get("--save-state"); !state.empty())
        WriteFile(state, plugin->SaveState());
}

}  // namespace

int main(int argc, char** argv) try {
    const std::vector<std::string> words(argv + 1, argv + argc);
    // Looked for before the words are parsed, so help appears even beside a wrong option.
    if (std::ranges::count(words, "--help")) {
        std::cout << kUsage;
        return 0;
    }
    const YArguments arguments = ReadArguments(words);
    // Either the plug-in alone or with input and output. The fixed indices into files further on
    // rely on this check.
    if (arguments.files.size() != 1 && arguments.files.size() != 3) {
        std::cerr << kUsage;
        return 2;
    }
    Run(arguments);
} catch (const std::exception& exception) {
    std::cerr << exception.what() << "\n";
    return 1;
}
