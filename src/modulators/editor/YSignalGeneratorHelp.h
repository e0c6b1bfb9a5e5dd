/*
 * Holds the help texts as constant UTF-16 arrays, grouped by the window in which they appear. The
 * advanced window and the harmonics generator pass them through YTranslate and then hand them to a
 * control, panel or caption button. Nothing is computed here, but the texts state ranges, labels
 * and behaviour that the code of those windows determines, so the two have to be changed together.
 * Long texts are adjacent literals that the compiler joins without a separator, which is why a
 * piece ends with a space wherever a word follows.
 */
#pragma once

#include "core/YString.h"

// What the help shows for the controls of the signal generator's editor and its windows, in the library's mark-up.
namespace YSignalGeneratorHelp {

// Introduces the editor as a whole, so it names controls that have texts of their own further
// down. A renamed control has to be changed here as well as there.
inline constexpr char16_t kEditor[] =
    u"Signal-generator is an incredible way to select a custom shape. Click on the curve to choose one of the "
    u"predefined shapes from a menu. <value>Main shape</value> moves gradually from each of them to the next one, so "
    u"you can combine two adjacent shapes. <value>Custom shape</value> blends in a curve that you draw yourself, and "
    u"<value>Step sequencer</value> a sequence of steps. <value>Smoothness</value> rounds off abrupt edges, which "
    u"could click. Drag the curve sideways to change its phase.<p><value>Advanced</value> lets you load a sample, bend "
    u"the shape and add harmonics to it. To edit the individual harmonics instead, switch to them by the button at the "
    u"lower left.";
inline constexpr char16_t kShapeMode[] =
    u"<name>Shape button</name> lets you edit shape of the oscillator. This is especially advantageous for "
    u"low-frequency oscillators, where the shape matters although it doesn't have any physical meaning.";
// The converse limit of harmonics applies here: a sharp edge needs infinitely many of them, so a
// square or sawtooth comes out with ripples near its jumps.
inline constexpr char16_t kConvert[] =
    u"<name><img icon=down> button</name> converts current shape into harmonic-based representation. Note that since "
    u"the number of harmonics is limited, the result will not perfectly resemble the original shape.";
inline constexpr char16_t kHarmonicsMode[] =
    u"<name>Harmonics button</name> lets you edit levels and phases of individual harmonics. This is especially "
    u"advantageous for high-frequency oscillators, hence sound generators.";

inline constexpr char16_t kMainShape[] =
    u"<name>Main shape</name> chooses the shape of the signal. Between two predefined shapes it mixes them.";
inline constexpr char16_t kCustomShape[] =
    u"<name>Custom shape</name> controls how much of your own curve is mixed into the signal. Click "
    u"<value>Edit</value> beside it to draw the curve.";
inline constexpr char16_t kStepSequencer[] =
    u"<name>Step sequencer</name> controls how much of a sequence of steps is mixed into the signal. Click "
    u"<value>Edit</value> beside it to set the steps.";
inline constexpr char16_t kSmoothness[] =
    u"<name>Smoothness</name> rounds off the edges of the signal. Abrupt ones click when they control a sound.";
// This text and the next one begin with the same button name, since both buttons are called Edit.
// Only the rest of the sentence tells the user which window opens.
inline constexpr char16_t kEditCurve[] = u"<name>Edit button</name> opens a window where you draw the custom shape.";
inline constexpr char16_t kEditSteps[] = u"<name>Edit button</name> opens a window where you set the steps.";
inline constexpr char16_t kAdvanced[] =
    u"<name>Advanced button</name> opens further settings of the shape: a sample of your own, its phase and skew, "
    u"additional harmonics and transformations.";
// Clicking and dragging are described in kEditor too; a change of the mouse handling concerns both
// texts.
inline constexpr char16_t kViewer[] =
    u"<name>Signal graph</name> shows one period of the signal. Click on it to choose a predefined shape. Drag it "
    u"sideways or use the mouse wheel to change the phase; a double click resets the phase.";

inline constexpr char16_t kCount[] =
    u"<name>Count</name> defines how many harmonics the signal has. Fewer of them sound darker.";
inline constexpr char16_t kGenerator[] =
    u"<name><img icon=process> button</name> shows a powerful harmonics generator, which can create an unlimited "
    u"number of various timbres and even analyze a sample and extract harmonics from it.";
// Describes two behaviours of one button, with and without the Ctrl key.
inline constexpr char16_t kRandomize[] =
    u"<name>Randomize button</name> selects random parameters for the harmonics generator, so you can use it to "
    u"instantly get a random sound character. Hold <control>Ctrl</control> to slightly modify existing generator "
    u"settings instead of completely changing them.";
inline constexpr char16_t kMagnitudes[] = u"<name>Magnitudes graph</name> contains levels of the individual harmonics.";
inline constexpr char16_t kPhases[] = u"<name>Phases graph</name> contains phases of the individual harmonics.";

// Says "once its sources are mixed" because the settings of that window work on the finished
// mixture. The custom sample is the exception: it is itself one of the sources.
inline constexpr char16_t kAdvancedWindow[] =
    u"<name>Advanced settings</name> change the shape of the signal once its sources are mixed.";
inline constexpr char16_t kCustomSample[] =
    u"<name>Custom sample panel</name> contains parameters of the custom sample you can load and mix with the other "
    u"sources.";
// The value runs from 0 to 1, shown as 0% to 100%, so the text needs no word on negative values.
// The default is 0, which mixes in nothing of the sample.
inline constexpr char16_t kDepth[] =
    u"<name>Depth</name> controls how much of the loaded sample is mixed into the signal. At 100% it replaces all "
    u"other sources.";
// Differs from the sample analyzer's button: here the whole file becomes one period, whereas
// kSampleGraph speaks of a position in the file from which harmonics are extracted.
inline constexpr char16_t kLoadSample[] =
    u"<name>Load sample button</name> lets you select a sound file. The whole file becomes one period of the signal.";
inline constexpr char16_t kShape[] = u"<name>Shape panel</name> contains parameters modifying shape of the signal.";
inline constexpr char16_t kPhase[] = u"<name>Phase</name> moves the start of the signal.";
// Skew, full skew and halve all run from -100% to 100% with 0% as default, so each of these texts
// names two directions: shorter or longer, start or end.
inline constexpr char16_t kSkew[] =
    u"<name>Skew</name> bends the signal in time, so that its first half becomes shorter or longer. The ends stay "
    u"smooth.";
inline constexpr char16_t kFullSkew[] =
    u"<name>Full skew</name> crowds the whole signal towards its start or its end, much more than "
    u"<value>Skew</value> does.";
inline constexpr char16_t kHalve[] =
    u"<name>Halve</name> moves the border between both halves of the signal, so that one gets longer and the other one "
    u"shorter.";
inline constexpr char16_t kHarmonics[] =
    u"<name>Harmonics panel</name> lets you add separate harmonics of the original signal.";
// One text for the levels of all harmonics in the panel, so it can't name a number. Subtracting is
// possible because the level goes down to -100%.
inline constexpr char16_t kHarmonicLevel[] =
    u"<name>Level of the harmonic</name> controls how much of it is added to the signal. Negative values subtract it.";
// Also shared by all harmonics of the panel. Unlike the phase of the whole signal, this one starts
// at 0, so it covers a single turn from 0° to 360°.
inline constexpr char16_t kHarmonicPhase[] = u"<name>Phase of the harmonic</name> moves its start.";
// The graph is read from the target to the source. A point at 25% on the X axis and 50% on the Y
// axis means that a quarter into the new period the signal has the value from the middle of the
// old one.
inline constexpr char16_t kTransform[] =
    u"<name>Shape transformation graph</name> lets you perform arbitrary modifications on the graph shape. Y axis "
    u"represents position in the source signal attached to position in the target signal.";
// Here both axes are values of the signal and not positions in time, so a level is replaced by
// another one wherever in the period it occurs.
inline constexpr char16_t kAmplitudeTransform[] =
    u"<name>Amplitude transformation graph</name> lets you perform arbitrary modifications on the graph amplitude. X "
    u"axis represents original values, Y axis defines resulting values.";
// Used for the buttons of both transformations, hence the general wording.
inline constexpr char16_t kEnabled[] = u"<name>Enable button</name> switches the transformation on and off.";

inline constexpr char16_t kHarmonicsGenerator[] =
    u"<name>Harmonics generator</name> is a powerful tool that can generate various harmonics-based timbres and even "
    u"analyze a sample file and extract harmonics from it.";
// "Random seed" has to match the text of the button in AddGenerator. The distinction made here
// follows from the code: the button replaces the stored seed, while the other settings leave it
// alone.
inline constexpr char16_t kGeneratorPanel[] =
    u"<name>Generator panel</name> contains the parameters of the harmonics generator. Every parameter changes the "
    u"harmonics, but only <value>Random seed</value> changes their structure completely. The other ones tweak the "
    u"result, so first look for a promising timbre by the button and then adjust it.";
// The intervals follow from the frequencies. With a fundamental of 100 Hz, the 3rd harmonic at 300
// Hz is 3/2 of 200 Hz, a fifth above the octave, and the 5th at 500 Hz is 5/4 of 400 Hz, a major
// third above two octaves. The setting runs from -100% to 100%, with 50% as default.
inline constexpr char16_t kHarmonicity[] =
    u"<name>Harmonicity</name> controls the ratio between natural harmonics, which are octaves of the fundamental, and "
    u"disharmonic ones. The 2nd, 4th and 8th harmonics are octaves and always sound clean. The 3rd harmonic is a fifth "
    u"above an octave and the 5th one a major third above two octaves; they enrich the sound and still fit to it. Most "
    u"higher harmonics lie between the notes of the scale and make the sound rough.<p>With 100% only octaves are "
    u"allowed, so the sound is clean and rather simple. With 0% all frequencies are equal. Values below 0% prefer the "
    u"disharmonic ones, which suits bells, metal and noisy effects.";
// The default is -50%, in line with the advice to stay below 0%; the range reaches to 100% on both
// sides.
inline constexpr char16_t kSlope[] =
    u"<name>Slope</name> defines the amount of higher harmonics compared to lower ones. When 0%, the higher harmonics "
    u"have the same levels as lower ones. Typically you use values below 0%, which attenuates the higher harmonics "
    u"making the resulting sound darker. Similarly values above 0% make the sound brighter.";
// Runs from 0% to 100% with 50% as default, so the text describes just the lower end and the way
// up.
inline constexpr char16_t kFullness[] =
    u"<name>Fullness</name> controls the number of generated harmonics. With values around 0% the resulting timbres "
    u"will contain only a few harmonics making the sound clear. Higher values increase the number of harmonics making "
    u"the timbre rich.";
// The default of 75% keeps the fundamental strong, as the text recommends. It is a lower limit, so
// the fundamental may still come out louder.
inline constexpr char16_t kFundamentalMinimum[] =
    u"<name>Fundamental minimum</name> controls the minimum level of the fundamental (1st harmonic). Most sounds have "
    u"the fundamental very strong as it carries the pitch.";
inline constexpr char16_t kNewSeed[] =
    u"<name>Random seed button</name> generates a new series of harmonics. Pressing this button will create a whole "
    u"new timbre.";
// Explains the order of the stages: mix first, then process. That is why these settings also
// affect harmonics extracted from a sample. All five of them have 0% as default.
inline constexpr char16_t kPostProcessor[] =
    u"<name>Post-processor panel</name> contains parameters that transform the harmonics at the end. The generator and "
    u"the sample analyzer first create a series of harmonics, mixed by <value>Sample ratio</value>. The post-processor "
    u"then changes their levels, for example to make the sound cleaner or richer, whatever they have come from.";
// The only setting of the post-processor that goes below 0%, so its text has to explain both
// signs. The other four start at 0%.
inline constexpr char16_t kSharpen[] =
    u"<name>Sharpen</name> is a sort of soft compression/expanding unit. Values below 0% increase the level of silent "
    u"harmonics, while values above 0% decrease their level.";
inline constexpr char16_t kNoise[] =
    u"<name>Noise</name> defines the amount of noise added to the timbre. Noise can make the results dirty providing "
    u"much richer timbres.";
// A gate works on the level of single harmonics here, not on the loudness of the sound over time.
inline constexpr char16_t kClean[] =
    u"<name>Clean</name> controls the threshold of a gate. It basically attenuates or removes harmonics below this "
    u"level making the output cleaner.";
// Similar to negative values of Sharpen, which raise silent harmonics too; this text adds that
// loud ones keep their level.
inline constexpr char16_t kCompress[] =
    u"<name>Compress</name> reduces the dynamic range of the harmonics by increasing levels of the silent ones, but "
    u"keeping levels of the loud ones.";
inline constexpr char16_t kHarmonize[] =
    u"<name>Harmonize</name> creates additional higher harmonics from existing ones. This is especially useful to "
    u"transform rich dirty disharmonic timbres into similarly rich but more harmonic timbres.";
// The window's ShowSound has to keep what this promises. It loads the file from the stored path to
// display it, but doesn't call Regenerate, so the stored harmonics change only after an edit or a
// newly loaded file.
inline constexpr char16_t kSampleAnalyzer[] =
    u"<name>Sample analyzer panel</name> extracts harmonics from a sound file. Without a loaded sample the analyzer is "
    u"off. Only the path of the file is stored with the settings, so it is found again on the same computer only. The "
    u"generated harmonics are stored, too, and stay as they are until you change one of the settings here.";
// The default is 100%, at which the harmonics come from the sample alone. In between both sources
// are mixed, before the post-processor gets them.
inline constexpr char16_t kSampleRatio[] =
    u"<name>Sample ratio</name> controls the ratio between the harmonics generator and the sample analyzer. When this "
    u"is 0% the sample analyzer is disabled. When this is 100% the harmonics generator is disabled.";
inline constexpr char16_t kLoadFile[] = u"<name>Load file button</name> lets you select a sample file to analyze.";
// The mark is the vertical line bound to samplePosition. Dragging it regenerates the harmonics, so
// it is a setting and not just a cursor.
inline constexpr char16_t kSampleGraph[] =
    u"<name>Sample graph</name> shows the analyzed sample and contains a position mark which shows the position in the "
    u"sample which is analyzed and the harmonics are extracted from. You can drag this vertical line to specify this "
    u"position.";
// Shows the period that the settings hold, which belongs to the last analysis. It can therefore be
// empty while the sample graph already shows a sound that was merely loaded.
inline constexpr char16_t kPeriodGraph[] =
    u"<name>Period graph</name> shows the image of one period of the analyzed signal.";

}  // namespace YSignalGeneratorHelp
