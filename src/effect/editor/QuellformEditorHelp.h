/*
 * Holds help texts as UTF-16 literals that the compiler joins from adjacent pieces; there is no
 * logic here. The advanced settings window passes its texts through YTranslate to SetHelp, and the
 * tags stay inside the strings on the way. The texts quote captions, colours, modifier keys and
 * figures that other code sets, so a change there has to be carried over here by hand. One
 * constant is only a tail: `kShapeModes` is appended to two others.
 */
#pragma once

#include "core/YString.h"

// What the help shows for the controls of Quellform's own editor, in the library's mark-up.
namespace QuellformEditorHelp {

// The pieces of a literal are joined with nothing between them, so a piece that ends between two
// words needs its own trailing space. Without the one after "instead of the one" the user would
// read "onethat".
inline constexpr char16_t kSideChain[] =
    u"<name>Side-chain button</name> lets the processors follow the sound at the side-chain input instead of the one "
    u"that they change. Your music program has to send a track there. Switch it on for the preset <value>Make room for "
    u"a voice</value>; the voice should peak at about -6dB.";
inline constexpr char16_t kSettings[] = u"<name>Settings button</name> shows additional dynamics detector settings.";
// `kCapture` sends the reader to the same button by the same icon, so both texts must change
// together if the button gets another picture.
inline constexpr char16_t kExpander[] =
    u"<name><img icon=down> button</name> switches the processor into a downward expander. In this mode the processor "
    u"reacts to levels below the threshold, instead of above the threshold in normal mode. Although downward "
    u"compression can be done too, this mode is particularly useful for expansion, since upward expansion is somewhat "
    u"dangerous as it can significantly amplify the audio, way above 0dB.";
// ShapeEditor puts the square root of the level on both axes: silence lies at 0, inside the plot,
// and the position 0.5 stands for the level 0.25. A constant ratio, which would be a straight line
// on a logarithmic scale, is a power curve here, and its steepness depends on the threshold as
// well. That is the effect which the text warns of.
inline constexpr char16_t kShape[] =
    u"<name>Processing shape</name> defines the dynamic processing envelope. X axis contains input signal level, Y "
    u"axis defines output level.<p>Note that this display is not logarithmic. This can lead to confusion, because for "
    u"example moving expander's threshold changes the graph slope although the ratio stays the same. This is however "
    u"necessary, because logarithmic display can never contain silence, as it is minus infinity decibels, and silence "
    u"point is essential for gates for example. The display is therefore a compromise between usability and accuracy.";
// The state behind this button is the effect's `customShapeOn`. ShapeEditor::Follow makes the
// graph editable by it, and YThresholdGraph::Follow hides the threshold lines by it, which is why
// `kAnalyser` names the custom shape as an exception.
inline constexpr char16_t kCustomShape[] =
    u"<name><img icon=pencil> button</name> enables or disables custom processing shape. When enabled, it inherits the "
    u"automatic settings and you can draw any processing shape you want.";
// The colour names repeat YGraphColors: green for `kOutput`, dark green for `kInput`, blue for
// `kGain` and orange for `kThreshold`. A new colour there makes this text wrong without any error.
// The number of buttons is also written out and must be kept in step with the buttons in the
// header.
inline constexpr char16_t kAnalyser[] =
    u"<name>Analyser & Equalizer panel</name> contains dynamic analysis of the signal and a free-form equalizer "
    u"applied before the signal is processed through the dynamic processor. The equalizer has no CPU requirements, so "
    u"do not be afraid to use it to correct the source material and remove unwanted frequencies etc.<p>On top you can "
    u"see 4 buttons. <reference>Equalizer</reference> and <reference>Threshold</reference> show what you can draw. The "
    u"latter is attached to the Processor 1 threshold, however it modifies threshold of any processor or custom shape "
    u"point. This way you can define amount of processing for each frequency. <reference>Capture</reference> draws it "
    u"after the sound, and <reference>Reset</reference> restores the original graph.<p><value>Green area</value> "
    u"contains signal power of the output signal after processing. <value>Dark green line</value> describes signal "
    u"power of the incoming signal behind the equalizer. <value>Blue line</value> on top contains gain reduction for "
    u"each frequency. <value>Orange lines</value> indicate thresholds of enabled processors unless custom processing "
    u"shape is enabled.";
// An example of the detour in the text: to bring one part up by 6dB, lower all the rest by 6dB and
// raise the output gain by 6dB. The part ends at +6dB, and the rest is back at 0dB.
inline constexpr char16_t kEqualizer[] =
    u"<name>Equalizer button</name> shows or hides the free-form equalizer. It only lowers: to raise a part of the "
    u"sound, lower the rest and raise <reference>Output gain</reference>. To lower a part alone, double-click the line "
    u"there and at both of its edges, and drag the middle point down.";
inline constexpr char16_t kThreshold[] =
    u"<name>Threshold button</name> shows or hides the free-form threshold editor.";
// YCaptureThreshold implements the keys: it averages 64 frames by default and 256 with Shift, and
// with Ctrl it takes the present input at once. Ctrl is tested first, so it wins when both are
// held.
inline constexpr char16_t kCapture[] =
    u"<name>Capture button</name> sets the threshold graph to current analysis. This can be used to provide a very "
    u"transparent spectral compression for example. Hold <control>Ctrl</control> to avoid computing long-term average "
    u"and use instant analysis. Conversely hold <control>Shift</control> to perform a long-term analysis with "
    u"especially long averaging time.<p>To remove noise, set <reference>Smoothness</reference> and "
    u"<reference>Naturality</reference> to 0 and find at least two seconds of noise alone, such as before the music. "
    u"Play them and click <reference>Capture</reference> at once. Then switch Processor 1 into an expander by the <img "
    u"icon=down> button in its caption, and raise its <reference>Ratio</reference> to 4 : 1 and its "
    u"<reference>Threshold</reference> by some 11dB. Capture and raise it again after a change of the sample rate or, "
    u"except in QuellformLite, the <value>Quality</value>.";
inline constexpr char16_t kReset[] =
    u"<name>Reset button</name> restores the original free-form equalizer or threshold settings - settings of the "
    u"current graph. If you hold <control>Ctrl</control> both are reset.";
inline constexpr char16_t kMeters[] =
    u"<name>Output meters</name> show how loud the processed channels come out: the left and the right side, or middle "
    u"and side in <value>Mid + Side</value> mode. If only one is processed, both meters show it; in surround they show "
    u"the first two. The thin line is the highest level of the last moments.";

inline constexpr char16_t kAdvancedSettings[] =
    u"<name>Advanced settings</name> define how the measured level of each frequency follows the sound during attack "
    u"and release.";
inline constexpr char16_t kEnvelopeDetector[] =
    u"<name>Envelope detector panel</name> chooses a shape for the attack and one for the release.";
// The window translates this text and `kShapeModes` separately and then joins them. Each therefore
// has to consist of whole sentences and close its own tags.
inline constexpr char16_t kAttackShape[] =
    u"<name>Attack shape</name> controls the shape of attack stage. The shape mainly controls the <b>ratio between "
    u"pumping and distortion</b>, which simply cannot be avoided. Note that the attack time parameter is quite "
    u"dependent on the mode, so you may expect differences in actual attack time between different modes. "
    u"<value>Medium</value> and <value>Extreme</value> are quicker than <value>Slowest</value> only when the level "
    u"leaps close to 0dB.";
// Says the same as `kAttackShape` except for that one's last sentence, so a correction to the
// shared wording belongs in both.
inline constexpr char16_t kReleaseShape[] =
    u"<name>Release shape</name> controls the shape of release stage. The shape mainly controls the <b>ratio between "
    u"pumping and distortion</b>, which simply cannot be avoided. Note that the release time parameter is quite "
    u"dependent on the mode, so you may expect differences in actual release time between different modes.";
// The leading paragraph tag separates this from the text before it. The speed counts squared: 400%
// gives 4 * 4 = 16 times the normal speed, and 50% gives 0.5 * 0.5 = a quarter of it. The figures
// in the text must agree with the scale of the speed axis in the advanced settings window. The
// custom modes are those from `Shape::Custom` upwards, for which that window enables the curve
// editors.
inline constexpr char16_t kShapeModes[] =  // follows each of the two above
    u"<p><value>Slow</value> modes usually produce more pumping, but less distortion. Conversely <value>fast</value> "
    u"modes reduce pumping, but cause more distortion. Type of the distortion is different between modes, so you may "
    u"actually profit from distortion caused by some modes, as the higher harmonics generated by it may enhance the "
    u"audio. <p>There are also <value>2 custom modes</value> available. With these modes you can actually control the "
    u"shape. Note that what you draw is NOT what you get. The custom shape graph converts the difference of the input "
    u"level and actual envelope value into speed. <p>For example, if you use <value>Custom</value> with the default "
    u"graph having 100% all over the X axis, then the attack will be similar to Fast mode and the release to Slow "
    u"mode. If you then move the point on the right upwards to say 400%, it will mean that if there was a big jump in "
    u"the audio, the envelope will initially follow it 16 times faster than it normally would (the value counts "
    u"squared). But the closer the envelope is to the current audio level, the lower the speed-up is.<p>On the other "
    u"hand if you take the point on the left and move it downwards to 50%, it would slow down the envelope when it "
    u"would be reaching the audio level. Most music moves only at the far left of the graph.";
// The window enables this graph only while the attack shape is a custom one, but the help has to
// explain it in the disabled state too, hence the second sentence. Distance is the horizontal
// axis, speed the vertical one.
inline constexpr char16_t kCustomAttack[] =
    u"<name>Custom attack shape</name> defines how quickly the level rises at each distance from the sound. It is used "
    u"when the attack shape is custom.";
inline constexpr char16_t kCustomRelease[] =
    u"<name>Custom release shape</name> defines how quickly the level falls at each distance from the sound. It is "
    u"used when the release shape is custom.";

}  // namespace QuellformEditorHelp
