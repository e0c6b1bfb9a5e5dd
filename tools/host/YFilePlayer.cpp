/*
 * Pulls a sound file block by block through a plug-in and writes the answer to a new file,
 * metering the sound on both sides. Play owns the loop: it reads, spreads the interleaved samples
 * over channel rows, sends the block's MIDI, processes, drops the leading samples that are only
 * latency and writes the rest. The end is unknown until a read comes up short; it is then set
 * later by the latency, so that the sound still held in the plug-in gets out. The output has a
 * temporary name until Finish renames it.
 */
#include "tools/host/YFilePlayer.h"

#include <algorithm>
#include <limits>
#include <sndfile.hh>
#include <span>

#include "core/YException.h"
#include "tools/host/YSoundFile.h"

namespace {

namespace fs = std::filesystem;

// One row of samples for each channel, and what plug-ins want: the rows' addresses.
class YChannels {
public:
    // rows_ points into samples_, so samples_ must keep its size and the object must not be
    // copied.
    YChannels(int channels, int frames) : frames_(frames), samples_(static_cast<std::size_t>(channels) * frames) {
        for (int i = 0; i < channels; i++)
            rows_.push_back(samples_.data() + static_cast<std::size_t>(i) * frames);
    }

    std::span<float* const> Rows() const { return rows_; }
    int Count() const { return static_cast<int>(rows_.size()); }
    void Clear() { std::ranges::fill(samples_, 0.0f); }

    // Sample i belongs to row i % channels at frame i / channels: in stereo, sample 5 is frame 2
    // of row 1. Whatever the samples don't reach keeps its old content, so Play calls Clear first.
    void Split(std::span<const float> interleaved, int channels) {
        for (std::size_t i = 0; i < interleaved.size(); i++)
            rows_[i % channels][i / channels] = interleaved[i];
    }
    void Join(std::vector<float>& interleaved, int first, int end) const {
        interleaved.clear();
        for (int i = first; i < end; i++)
            for (const float* row : rows_)
                interleaved.push_back(row[i]);
    }
    void Copy(int from, int to) { std::copy_n(rows_[from], frames_, rows_[to]); }

private:
    int frames_;
    std::vector<float> samples_;
    std::vector<float*> rows_;
};

// A file that takes its name only when it is complete.
class YNewFile {
public:
    YNewFile(const fs::path& path, int channels, int sampleRate) : path_(path), partial_(path) {
        partial_ += ".part";
        file_ = SndfileHandle(partial_.string(), SFM_WRITE, GetFormat(path), channels, sampleRate);
        if (!file_.rawHandle())
            throw YException(YFormat(u"{0} can't be written: {1}", path.string(), std::string_view(file_.strError())));
        // The same sound gives the same bytes: that chunk holds the time of day.
        file_.command(SFC_SET_ADD_PEAK_CHUNK, nullptr, SF_FALSE);
    }
    // After Finish there is nothing left to remove. The error code keeps remove from throwing out
    // of a destructor.
    ~YNewFile() {
        std::error_code ignored;
        fs::remove(partial_, ignored);
    }

    void Write(std::span<const float> samples) {
        if (file_.write(samples.data(), static_cast<sf_count_t>(samples.size())) !=
            static_cast<sf_count_t>(samples.size()))
            throw YException(YFormat(u"{0} can't be written: {1}", path_.string(), std::string_view(file_.strError())));
    }
    void Finish() {
        // Assigning an empty handle closes the file, which completes its header; only then may it
        // take its final name.
        file_ = SndfileHandle();
        fs::rename(partial_, path_);
    }

private:
    // Runs before the file is opened, so a wrong ending creates nothing. The comparison minds
    // case: ".WAV" throws.
    static int GetFormat(const fs::path& path) {
        const std::string ending = path.extension().string();
        if (ending == ".flac")
            return SF_FORMAT_FLAC | SF_FORMAT_PCM_24;
        if (ending == ".aiff" || ending == ".aif")
            return SF_FORMAT_AIFF | SF_FORMAT_FLOAT;
        if (ending == ".wav")
            return SF_FORMAT_WAV | SF_FORMAT_FLOAT;
        throw YException(YFormat(u"{0} should end in .wav, .flac or .aiff.", path.string()));
    }

    fs::path path_;
    fs::path partial_;
    SndfileHandle file_;
};

// Pairs Stop with a Start that succeeded, even when a later step of Play throws.
struct YPlaying {
    YPlaying(YHostedPlugin& started, double sampleRate, int blockSize) : plugin(started) {
        plugin.Start(sampleRate, blockSize);
    }
    ~YPlaying() { plugin.Stop(); }

    YHostedPlugin& plugin;
};

}  // namespace

void YFilePlayer::SetBlockSize(int frames) {
    if (frames < 1 || frames > 1 << 20)
        throw YException(YFormat(u"Blocks of {0} samples can't be played.", frames));
    blockSize_ = frames;
}

void YFilePlayer::Play(const fs::path& input, const fs::path& output) {
    YSoundFile file(input);
    const int channels = file.GetChannelCount(), rate = file.GetSampleRate();
    YChannels inputs(plugin_.GetInputCount(), blockSize_);
    YChannels outputs(plugin_.GetOutputCount(), blockSize_);
    // Split needs a row for each channel of the file.
    if (channels > inputs.Count())
        throw YException(
            YFormat(u"{0} has {1} channels, but the plug-in takes {2}.", input.string(), channels, inputs.Count()));

    YNewFile written(output, outputs.Count(), rate);
    const YPlaying playing(plugin_, rate, blockSize_);
    const std::int64_t latency = plugin_.GetLatency();
    const double expected = static_cast<double>(file.GetToldFrames()) + latency;
    std::int64_t end = std::numeric_limits<std::int64_t>::max();  // until nothing more comes
    std::vector<float> played;
    for (std::int64_t position = 0; position < end; position += blockSize_) {
        const std::span<const float> samples = file.Read(blockSize_);
        const int read = static_cast<int>(samples.size()) / channels;
        // With blocks of 512, a latency of 100 and 1000 frames, the second read gives 488, so the
        // end is 512 + 488 + 100 = 1100. The third read gives nothing and would say 1124; min
        // keeps 1100.
        if (read < blockSize_)
            end = std::min(end, position + read + latency);
        const int frames = static_cast<int>(std::min<std::int64_t>(blockSize_, end - position));
        // Happens without latency when the file's length is a multiple of the block size.
        if (frames == 0)
            break;
        before_.Hear(samples);
        // Silence for channels the file lacks and for frames after its end, which push out the
        // delayed sound.
        inputs.Clear();
        inputs.Split(samples, channels);
        if (channels == 1 && inputs.Count() > 1)
            inputs.Copy(0, 1);

        SendMidi(rate, position, frames);
        plugin_.Process(inputs.Rows(), outputs.Rows(), frames);

        // Latency can span blocks: of 700 samples, the first block of 512 drops all its frames and
        // the second drops 188.
        outputs.Join(played, static_cast<int>(std::clamp<std::int64_t>(latency - position, 0, frames)), frames);
        after_.Hear(played);
        written.Write(played);
        // The expected length rests on the told frame count, the loop on what Read delivers, so
        // the share is capped.
        if (progress_)
            progress_(std::min(1.0, (position + frames) / expected));
    }
    if (progress_)
        progress_(1);
    // Without the latency, end is the number of frames read.
    seconds_ = static_cast<double>(end - latency) / rate;
    written.Finish();
}

// Looks through all messages for each block, so they may be added in any order. At 44100 Hz, a
// message at 0.5 s is frame 22050, which is offset 34 in the block at 22016.
void YFilePlayer::SendMidi(double sampleRate, std::int64_t position, int frames) {
    for (const YTimedMidi& midi : midi_) {
        const auto offset = static_cast<std::int64_t>(midi.seconds * sampleRate) - position;
        if (offset >= 0 && offset < frames && !plugin_.SendMidi(static_cast<int>(offset), midi.message))
            throw YException(u"The plug-in doesn't take this MIDI message.");
    }
}
