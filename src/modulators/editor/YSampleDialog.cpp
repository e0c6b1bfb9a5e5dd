/*
 * Asks for a path in a file dialog, then loads the sound in a background job, and returns both
 * only if neither step was broken off.
 */
#include "modulators/editor/YSampleDialog.h"

#include "lists/YFileDialog.h"
#include "windows/YBackgroundJob.h"
#include "windows/YWindows.h"

YChosenSample YChooseSample(YControl& window, const YString& caption) {
    YFileDialog dialog(&window, u"AudioFileAnalysis", YFileDialog::Mode::Open, caption,
                       {{YTranslate(u"Audio files"), {u"flac", u"mp3", u"wav"}}});
    // The window may have been destroyed while the dialog was open, and the job below needs it.
    if (dialog.ShowModal() != 1 || !YWindows::Get()->IsRegisteredWindow(&window))
        return {};
    const YString path = dialog.GetFilePath();
    const auto sample = std::make_shared<YAudioSample>();
    const auto load = [=](const std::stop_token&) { sample->LoadFile(path); };
    if (!YBackgroundJob::Run(window, {.text = YTranslate(u"Loading the sound"), .run = load}))
        return {};
    return {path, sample};
}
