#pragma once

#include "core/YString.h"

// What the help shows for the controls of Quellform's own editor, in the library's mark-up.
namespace QuellformEditorHelp {

inline constexpr char16_t kSideChain[] =
    u"<name>Side-chain button</name> lets the processors follow the sound at the side-chain input instead of the one "
    u"that they change. Your music program has to send a track there.";
inline constexpr char16_t kSettings[] =
    u"<name>Settings button</name> shows additional settings of the dynamic detection.";
inline constexpr char16_t kExpander[] =
    u"<name><img icon=down> Expander button</name> switches the processor into a downward expander. In this mode it "
    u"acts below the threshold instead of above it. This is the safer way to expand, since upward expansion can "
    u"amplify the sound way above 0 dB.";
inline constexpr char16_t kShape[] =
    u"<name>Processing shape graph</name> shows what the processors make of each level. The X axis contains the input "
    u"level, the Y axis the output level.<p>Note that the axes are not logarithmic, because a logarithmic one has no "
    u"place for silence, which is essential for gates. That is why the slope of an expander changes when you move its "
    u"threshold, although the ratio stays the same.";
inline constexpr char16_t kCustomShape[] =
    u"<name><img icon=pencil> Custom shape button</name> lets you draw the shape yourself. It begins with the one that "
    u"the processors have.";
inline constexpr char16_t kAnalyser[] =
    u"<name>Analyser & Equalizer panel</name> shows what happens to each frequency. <value>Green area</value> is the "
    u"output signal, <value>dark green line</value> the incoming signal before processing. <value>Blue line</value> on "
    u"top shows how much each frequency is raised or lowered. <value>Horizontal orange lines</value> are the "
    u"thresholds of the enabled processors, and you can drag them. They are hidden while the custom shape is "
    u"enabled.<p>You can also draw two curves here. The <reference>Equalizer</reference> changes the sound before it "
    u"is processed. It costs hardly any CPU power, so use it to remove unwanted frequencies. The "
    u"<reference>Threshold</reference> defines the amount of processing for each frequency: where it is low, the "
    u"processors act sooner. It stands at the threshold of Processor 1 and moves the thresholds of all processors.";
inline constexpr char16_t kEqualizer[] =
    u"<name>Equalizer button</name> shows or hides the free-form equalizer. It works in both cases.";
inline constexpr char16_t kThreshold[] =
    u"<name>Threshold button</name> shows or hides the free-form threshold curve. It works in both cases.";
inline constexpr char16_t kCapture[] =
    u"<name>Capture button</name> listens to the sound for a moment and sets the threshold curve to its average "
    u"spectrum. This provides a very transparent compression, for example. Hold <control>Ctrl</control> to take the "
    u"spectrum as it is at this moment, or <control>Shift</control> to listen especially long.";
inline constexpr char16_t kReset[] =
    u"<name>Reset button</name> makes the curve that you see flat again, the equalizer or the threshold. Hold "
    u"<control>Ctrl</control> to reset both.";
inline constexpr char16_t kMeters[] =
    u"<name>Output meters</name> show how loud the left and the right side of the output are. The thin line is the "
    u"highest level of the last moments.";

inline constexpr char16_t kAdvancedSettings[] =
    u"<name>Advanced settings</name> define how the measured level of each frequency follows the sound during attack "
    u"and release.";
inline constexpr char16_t kEnvelopeDetector[] =
    u"<name>Envelope detector panel</name> chooses a shape for the attack and one for the release.";
inline constexpr char16_t kAttackShape[] =
    u"<name>Attack shape</name> defines how the level rises during the attack. The actual attack time differs a little "
    u"between the modes.";
inline constexpr char16_t kReleaseShape[] =
    u"<name>Release shape</name> defines how the level falls during the release. It offers the same modes as the "
    u"attack shape, and the actual release time differs a little between them.";
inline constexpr char16_t kShapeModes[] =  // follows each of the two above
    u"<p>The shape controls the <b>ratio between pumping and distortion</b>, neither of which can be avoided "
    u"completely. <value>Slow</value> modes usually produce more pumping, but less distortion. Conversely "
    u"<value>fast</value> modes reduce pumping, but cause more distortion. Its type is different in each mode, and the "
    u"higher harmonics of some may even enhance the audio.<p>In the <value>2 custom modes</value> you draw the speed "
    u"yourself. The X axis is the distance between the sound and the level that has been reached, the Y axis the speed "
    u"at this distance. <p>With 100% everywhere the result is similar to a slow mode. Move the point on the right up "
    u"to 400%, and big jumps are followed 4 times faster at first. Move the point on the left down, and the level "
    u"slows down when it comes close.";
inline constexpr char16_t kCustomAttack[] =
    u"<name>Custom attack shape</name> defines how quickly the level rises at each distance from the sound. It is used "
    u"when the attack shape is custom.";
inline constexpr char16_t kCustomRelease[] =
    u"<name>Custom release shape</name> defines how quickly the level falls at each distance from the sound. It is "
    u"used when the release shape is custom.";

}  // namespace QuellformEditorHelp
