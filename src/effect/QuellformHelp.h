/*
 * Holds the effect's help as constant texts, one for each panel or parameter, and does no work of
 * its own. A text whose constant ends in Group introduces a panel, and those after it explain what
 * stands in that panel. The literals of one text are joined without a separator, so a piece that
 * ends between two words needs its own closing space. Words within a reference tag repeat the name
 * tag of another text and have to be renamed along with it. Many texts state figures and behaviour
 * of the processing, which must be kept in step with it by hand.
 */
#pragma once

#include "core/YString.h"

// What the help shows for each parameter of the effect, in the library's mark-up.
namespace QuellformHelp {

// The warning about the sound is needed because the gains are computed from the analysed spectrum:
// whatever reshapes that spectrum also moves levels over or under the thresholds.
inline constexpr char16_t kSpectrumGroup[] =
    u"<name>Spectrum panel</name> contains properties that affect how the spectral information is detected and "
    u"processed. All of these parameters affect the processing too, which is not true for most Arvenlab plug-ins "
    u"containing a spectral analyser.";
// The figures follow from frame sizes that are fixed in samples. 8192 samples last 171 ms at 48
// kHz but 85 ms at 96 kHz, as long as 4096 do at 48 kHz, hence the step down by one quality. Bins
// lie 48000 / 8192 = 5.9 Hz apart in the longest frame and 23.4 Hz in one of 2048, too coarse to
// shape a cut at 30 Hz. A long frame also spreads a change of gain over its whole length, which is
// why automation blurs. New frame sizes would make these sentences untrue.
inline constexpr char16_t kQuality[] =
    u"<name>Quality</name> defines analyser processing quality, therefore quality of the output signal. It can have "
    u"significant impact on the performance. Note that different quality settings also produce different sound "
    u"character, so you should not find optimal settings in low quality mode and then render the project in the high "
    u"quality mode, since the sound would be simply different.<p>The presets that come with the plug-in, "
    u"<value>Original settings</value> included, leave it as it is. At a lower quality hits stand out more. At 96 kHz "
    u"each quality sounds like the next lower one at 48 kHz. Draw low cuts at <value>High</value>: at "
    u"<value>Low</value> one at 30 Hz does nothing. Rhythmic automation comes up to 0.1 seconds off the beat and "
    u"blurred at <value>High</value>, but crisp at <value>Low</value>.";
// The advice compares two times. If the level were renewed every 10 ms, an attack of 2 ms would be
// over within a single step and could not be told from one of 5 ms; with steps of 1 ms the two
// differ.
inline constexpr char16_t kResolution[] =
    u"<name>Resolution</name> defines how accurately the analyser can control attack and other parameters. Lower "
    u"value causes the processing to be more accurate but require much more CPU power. This parameter does not "
    u"have significant impact on the quality of resulting signal, however it controls how precisely the requested "
    u"time domain parameters are changed, mostly <reference>Attack</reference>. Optimally the value should be "
    u"lower than attack.";
// This concerns the measured levels, before they meet the thresholds: a narrow peak that is
// averaged with its neighbours may no longer exceed a threshold at all. The smoothing of what is
// done to the sound has its own text, under Naturality.
inline constexpr char16_t kSmooth[] =
    u"<name>Smoothness</name> makes the analyser smooth out the curve, so it contains fewer bumps. It approximates "
    u"energy in each frequency and the resulting graph may be easier to understand. Higher smoothness value typically "
    u"produces more natural results, since it removes unwanted peaks.";
// Unlike Smoothness, this works on the result of the dynamics. Neighbouring frequencies get
// similar gains, at the price that a reduction meant for one narrow peak also reaches what lies
// beside it.
inline constexpr char16_t kProcessingsmooth[] =
    u"<name>Naturality</name> makes the processor smooth out the processing curve, so it avoids disruption of "
    u"frequency correlations, that may cause some artefacts. Higher value produces more natural results, however "
    u"requires more CPU power and lowers the processing precision.";
// The default is the tilt that levels out equal energy in each octave. Every octave is twice as
// wide as the one below, so the same energy is spread twice as thin, and 10 * log10(2) is 3 dB.
// From 100 Hz to 1600 Hz, four octaves, the level is thus raised by 12 dB. As the thresholds are
// compared with the tilted levels, a change of slope shifts the balance between lows and highs in
// the processing, too.
inline constexpr char16_t kSlope[] =
    u"<name>Slope</name> makes the analyser increase magnitude of higher frequencies, since they are typically "
    u"lower in energy. 3dB per octave is a default value, which makes the graph horizontal if it contains equal "
    u"energy in each octave. It helps you understand the spectral properties of your audio signal and can also be "
    u"used to change the global output signal character like this: Lower value typically creates a descent, which "
    u"makes higher frequencies not exceed the threshold so only low-end is processed. Conversely higher value "
    u"lets higher frequencies exceed a threshold and get processed more than the low-end.";
// With one level for all frequencies the whole spectrum is turned down alike, so the tonal balance
// stays. A resonance that wanders from 1 to 3 kHz at the same level causes the same reduction all
// the way.
inline constexpr char16_t kUsemaximum[] =
    u"<name>Use maximum frequency</name> makes the processor use maximum magnitude of all the frequencies and "
    u"apply them to the whole spectrum. It is useful for example to compress spectrum where the problematic "
    u"frequency is changing.";
inline constexpr char16_t kGeneralParametersGroup[] =
    u"<name>General parameters panel</name> contains parameters related to dynamic processing.";
// The second sentence stands word for word in the text of the output gain, too; what changes the
// condition for a plain gain has to be carried into both.
inline constexpr char16_t kGain[] =
    u"<name>Input gain</name> defines gain applied on the incoming signal. If you set ratio to 1:1 and custom "
    u"shape is disabled, then the plug-in works simply as a fast gain processor.";
inline constexpr char16_t kOutputgain[] =
    u"<name>Output gain</name> defines gain applied on the output signal. If you set ratio to 1:1 and custom "
    u"shape is disabled, then the plug-in works simply as a fast gain processor.";
// An example with a threshold of -20 dB, a ratio of 2:1 and a temporary gain of 6 dB: a signal at
// -20 dB is lifted to -14 dB, compressed to -17 dB and brought back to -23 dB. The 3 dB lost are
// the added compression, and they are what the approximated correction has to make up for. It can
// only be an estimate, since the loss depends on how far each sound stands above the threshold.
inline constexpr char16_t kSubgain[] =
    u"<name>Temp gain</name> defines temporary gain applied on the input signal and then reversed on the output. "
    u"You can get the same effect by setting <reference>Input gain</reference> to a value <value>g</value> and "
    u"<reference>Output gain</reference> to value <value>-g</value>. This plug-in moreover tries to approximate "
    u"the gain reduction. The accurate approximation is not possible, however when you set the parameters so that "
    u"the level is touching the threshold with temporary gain at 0dB, then any change to the temporary gain "
    u"should change the amount of compression but keep the output level stable while AGC is on. Therefore the "
    u"temporary gain in fact controls amount of compression.";
// The exception matters to a user who expects the untouched input at 0%: the drawn equalizer is
// not part of what is mixed, so it is heard at every setting.
inline constexpr char16_t kDepth[] =
    u"<name>Dry/wet</name> defines ratio between dry and wet signals. 100% means fully processed. At 0% only a drawn "
    u"equalizer is left of the processing.";
inline constexpr char16_t kShapemode[] =
    u"<name>Mode</name> affects the processing shape. The plug-in features special non-linear transfer shapes which "
    u"affect the way the signal is processed. <value>Logarithmic</value> produces classic dynamic processing where a "
    u"signal exceeding the threshold by 10dB at a compression ratio of 2 : 1 produces 5dB attenuation in output level. "
    u"In this same scenario with a threshold of -30dB, <value>Squared</value> mode produces a slightly greater output "
    u"attenuation of 6.4dB and <value>Linear</value> mode produces a still greater value of 7.5dB. Thus, Squared and "
    u"Linear modes produce progressively more compression, but a downward expander does far less in them. There is no "
    u"compromise in sound quality between the different modes. Comparing the three modes, Linear mode requires the "
    u"least amount of CPU power, and Logarithmic the most.";
inline constexpr char16_t kDynamicDetectionGroup[] =
    u"<name>Dynamic detection panel</name> contains parameters defining how the plug-in determines level of the "
    u"source signal.";
inline constexpr char16_t kAttack[] =
    u"<name>Attack</name> defines how quickly the processor can increase the measured input level. <p>When used as a "
    u"compressor, attack controls how quickly the plug-in can start compressing. As a result, too small attack time "
    u"will compress even the beginning transients, thus removing punch from a snare drum for example. Too high attack "
    u"on the other hand will avoid even reaching the threshold, so the compressor may not do anything.<p>When used as "
    u"a limiter, attack becomes a very sensitive control defining how much the signal is limited. If the attack is "
    u"very low, the limiter catches most peaks and reduces them, but can cause pumping. On the other hand higher "
    u"attack (even above 1ms) may let most peaks through, which causes less pumping.";
inline constexpr char16_t kRelease[] =
    u"<name>Release</name> defines how quickly the processor can decrease the measured input level. <p>When used as a "
    u"compressor, release time defines how quickly the compressor can stop working. If the release is high, then after "
    u"every peak, which drives the compressor above the threshold, it stays above it and compresses the audio a lot. "
    u"As a result this attenuates sustain. Very low values usually cause distortions as the measured level is jumping "
    u"quickly giving very nonuniform changes in level.<p>When used as a limiter, the release time should be low "
    u"enough, say about 10ms. With higher values the limiter may start pumping, because every peak makes it start "
    u"compressing the audio, but the release time leaves the measured level above the threshold for too long. In an "
    u"extreme case with very low attack and very high threshold the measured level may stay virtually constant causing "
    u"the limiter to perform just a simple gain.";
// The closing advice follows from the modes. A gate or downward expander works below the
// threshold, and there the Linear modes release as fast as they attack, whatever release is set,
// while the automatic ones shorten the release as long as the level stays low. Manual and Opto
// keep the full release time below the threshold, so the gate closes as slowly as the user asked.
inline constexpr char16_t kReleasemode[] =
    u"<name>Release mode</name> defines how the plug-in performs when decreasing level. In manual mode this is based "
    u"only on the release time, which is suitable for most cases, when the signal has constant character. Automatic "
    u"release modes can adapt to signals with unstable characteristics. <p><p>Since it may be hard to understand how "
    u"each mode works, this is kind of a simplified explanation. In <value>Automatic</value> and <value>Automatic "
    u"fast</value> modes, the longer you stay above threshold, the higher the release time will be and thus longer it "
    u"will take to get below the threshold. In <value>Linear 1</value> and <value>Linear 2</value> modes, higher level "
    u"makes longer release, so it tends to compress more once it finds higher levels. In <value>Opto</value> mode, "
    u"higher level causes shorter release, so it tends to perform less compression.<p><p><example>For example, let's "
    u"say you are compressing a full drum set. The sound of the hi-hat is very sharp and short, so it is appropriate "
    u"to have short release times. Bass drum, however, often tends to have long decay, so it may be useful to have "
    u"longer release times.</example><p><p><value>Automatic</value> and <value>Automatic fast</value> modes are "
    u"increasing release time when the signal is above threshold and vice versa. Automatic fast mode gains full speed "
    u"immediately after crossing the threshold, automatic mode varies the speed according to the current signal "
    u"level.<p><p><value>Linear 1</value> and <value>Linear 2</value> modes set release time based on current signal "
    u"level only - below threshold it equals attack time, above threshold the release time is rising from the attack "
    u"time up to specified release time parameter. Linear 1 mode usually provides higher release "
    u"times.<p><p><value>Opto</value> is the opposite of Linear modes. It sets release time based on current signal "
    u"level only - below threshold it equals release time, above threshold the release time is decreasing.<p><p>For "
    u"gates and expanders take <value>Manual</value> or <value>Opto</value>.";
// The value is a rate, milliseconds of release time gained or lost per second. At 5000 ms, a sound
// that stays above the threshold for 0.2 seconds lengthens the release by up to 1000 ms.
inline constexpr char16_t kSpeed[] =
    u"<name>Auto speed</name> defines how quickly the automatic release works. Specifically how the release time "
    u"rises/falls per second. It is relevant only in <value>automatic</value> release modes. <p><p><example>For "
    u"example if you set 5000ms, the release time will be able to increase by 5000ms in 1000ms, when incoming signal "
    u"exceeds the lowest threshold.</example><p><p><value>Automatic</value> does so only near 0dB; soft sound takes "
    u"longer.";
// The 4 dB are the fall of a squared level to 1/e, 10 * log10(e) = 4.3 dB. Ten times the set time
// therefore makes 43 dB: at 100 ms, a sound that ends 43 dB above the gate's threshold keeps it
// open for about a second.
inline constexpr char16_t kPeakhold[] =
    u"<name>Peak hold</name> defines the time in which the measured level falls by some 4dB. It can be used to improve "
    u"gating: a gate with a low threshold stays open some ten times as long as that. It does nothing while "
    u"<reference>RMS length</reference> is at <value>Peak</value>.";
// The 36% are 1/e, the usual measure of an exponential decay. After twice the time some 14% of the
// intensity are left, after three times 5%. In level each such step is the same 4.3 dB that the
// text of the peak hold speaks of.
inline constexpr char16_t kRmslength[] =
    u"<name>RMS length</name> defines time to reach approximately 36% of original volume intensity when receiving "
    u"silence. Therefore increasing this value provides slower response. Conversely, setting this value to "
    u"minimal value makes it a peak compressor.";
// The latency can't be avoided: to react before a hit, the sound has to wait while its level is
// already known. A lead of 5 ms at 48 kHz means 240 samples by which the sound trails its
// measurement.
inline constexpr char16_t kLookahead[] =
    u"<name>Look-ahead</name> makes the processor use signal that has not actually arrived for dynamic "
    u"calculation. This way it can respond even faster to dynamic changes and may help processing transients. "
    u"This feature is useful for mastering, however it naturally induces latency, therefore it is not convenient "
    u"for mixing and recording.";
// A drawn threshold differs from band to band. Where it is raised, the gate closes at a higher
// level as well, so drawing for the processors can silence quiet bands unless the gate's own
// threshold is lowered.
inline constexpr char16_t kGateGroup[] =
    u"<name>Gate panel</name> contains parameters for the noise-gate. A drawn threshold moves that of the gate, too.";
// Maximal is meant here: the gate acts on what lies below its threshold, while the processors act
// on what lies above theirs.
inline constexpr char16_t kGatethreshold[] =
    u"<name>Threshold</name> defines maximal signal level at which the effect is applied.";
// With a threshold of -50 dB and a size of 10 dB, the gate begins to close at -50 dB and is fully
// closed at -60 dB. The level reaches zero there only while Bottom is at silence; otherwise it
// ends at the volume set by that.
inline constexpr char16_t kGatesize[] =
    u"<name>Size</name> defines size of the interval between the gate threshold and point when the output signal "
    u"level reaches zero.";
inline constexpr char16_t kGateknee[] = u"<name>Knee</name> defines size of the smoothing knee.";
inline constexpr char16_t kGatebottom[] =
    u"<name>Bottom</name> defines volume reached when the gate is fully closed, hence the threshold minus size. "
    u"In most cases you leave this <value>silence</value>.";
inline constexpr char16_t kProcessor1Group[] =
    u"<name>Processor 1 panel</name> contains parameters of the primary processor, which can behave like a "
    u"compressor or expander.";
inline constexpr char16_t kThreshold1[] =
    u"<name>Threshold</name> determines minimal signal level at which the effect is applied.";
// In the Logarithmic mode, 2:1 with a threshold of -30 dB turns an input of -20 dB into -25 dB: of
// the 10 dB above the threshold 5 remain. The other modes bend the curve, so the ratio is not met
// exactly in dB there.
inline constexpr char16_t kRatio1[] = u"<name>Ratio</name> defines compression ratio of input signal above threshold.";
inline constexpr char16_t kKneesize1[] = u"<name>Knee size</name> defines size of the knee.";
// The ratio returns to 1:1, but the reduction reached by then stays. With a threshold of -40 dB, a
// ratio of 2:1 and a range of 20 dB, -20 dB comes out at -30 dB and 0 dB at -10 dB, both 10 dB
// lower, so the loudest sounds keep their dynamics.
inline constexpr char16_t kRange1[] =
    u"<name>Range</name> defines size of the interval above the threshold after which the original signal ratio "
    u"is restored.";
inline constexpr char16_t kProcessor2Group[] =
    u"<name>Processor 2 panel</name> contains parameters of the secondary processor, which can behave like a "
    u"compressor or expander.";

}  // namespace QuellformHelp
