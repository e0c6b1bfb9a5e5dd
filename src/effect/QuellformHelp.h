#pragma once

#include "core/YString.h"

// What the help shows for each parameter of the effect, in the library's mark-up.
namespace QuellformHelp {

inline constexpr char16_t kSpectrumGroup[] =
    u"<name>Spectrum panel</name> defines how the spectrum is measured and processed. All of its parameters change "
    u"the sound, not only the picture.";
inline constexpr char16_t kQuality[] =
    u"<name>Quality</name> defines how accurately the spectrum is analysed, and with it the quality of the sound. "
    u"Higher quality needs more CPU power and delays the track more. Each quality has a sound character of its own, "
    u"so find your settings in the quality in which you will render the project.";
inline constexpr char16_t kResolution[] =
    u"<name>Resolution</name> defines how often the levels are measured. Lower values follow "
    u"<reference>Attack</reference> and the other times more accurately, but need much more CPU power. Optimally the "
    u"value is lower than the attack time. It has no significant impact on the quality of the sound.";
inline constexpr char16_t kSmooth[] =
    u"<name>Smoothness</name> smooths the measured spectrum, so that it has fewer bumps and is easier to read. Higher "
    u"values typically sound more natural, since single peaks no longer stick out.";
inline constexpr char16_t kProcessingsmooth[] =
    u"<name>Naturality</name> smooths the processing curve, so that neighbouring frequencies stay together. This "
    u"avoids artefacts. Higher values sound more natural, but need more CPU power and make the processing less "
    u"precise.";
inline constexpr char16_t kSlope[] =
    u"<name>Slope</name> raises the higher frequencies in the analysis, since they typically carry less energy. With "
    u"the default of 3 dB per octave the graph is horizontal when each octave holds equal energy.<p>It also changes "
    u"what is processed: with lower values the higher frequencies stay below the threshold, and only the low end is "
    u"processed. With higher values they exceed the threshold sooner and are processed more than the low end.";
inline constexpr char16_t kUsemaximum[] =
    u"<name>Use maximum frequency</name> processes the whole spectrum as the loudest frequency needs it. This is "
    u"useful when the problematic frequency keeps changing.";
inline constexpr char16_t kGeneralParametersGroup[] =
    u"<name>General parameters panel</name> contains the gains, the mix with the original sound and the scale on "
    u"which the processors act.";
inline constexpr char16_t kGain[] =
    u"<name>Input gain</name> amplifies the incoming signal. The louder it is, the more of it exceeds the thresholds.";
inline constexpr char16_t kOutputgain[] =
    u"<name>Output gain</name> amplifies the output signal. It brings back the loudness that the processing has taken.";
inline constexpr char16_t kSubgain[] =
    u"<name>Temp gain</name> amplifies the input signal and takes the gain back on the output. So it controls the "
    u"amount of compression, while the loudness stays about the same.<p>For the best result first leave it at 0 dB "
    u"and set the threshold so that the level just touches it.";
inline constexpr char16_t kDepth[] =
    u"<name>Dry/wet</name> defines the ratio between the original and the processed signal. 100% means fully "
    u"processed, 0% means no processing at all.";
inline constexpr char16_t kShapemode[] =
    u"<name>Mode</name> defines the scale on which the ratio acts. <value>Logarithmic</value> produces classic "
    u"dynamic processing, where a signal that exceeds the threshold by 10 dB at a ratio of 2 : 1 is lowered by 5 dB. "
    u"<value>Squared</value> and <value>Linear</value> compress and expand progressively more: with a threshold of "
    u"-30 dB they lower the same signal by 6.4 dB and 7.5 dB.<p>There is no compromise in sound quality between the "
    u"modes. Linear requires the least CPU power, and Logarithmic the most.";
inline constexpr char16_t kDynamicDetectionGroup[] =
    u"<name>Dynamic detection panel</name> defines how the level of each frequency is followed over time.";
inline constexpr char16_t kAttack[] =
    u"<name>Attack</name> defines how quickly the measured level rises when the sound gets louder.<p>In a compressor "
    u"a very short attack catches even the beginning of a sound, which removes the punch from a snare drum, for "
    u"example. With a very long one the level may never reach the threshold, so that nothing is compressed.<p>In a "
    u"limiter a short attack catches most peaks. That provides lower distortion, but can cause pumping. A longer one "
    u"lets more peaks through and causes less pumping.";
inline constexpr char16_t kRelease[] =
    u"<name>Release</name> defines how quickly the measured level falls when the sound gets quieter.<p>In a "
    u"compressor a long release keeps the level above the threshold after each peak, so that the sustain is lowered, "
    u"too. With a very short one the level jumps, which usually causes distortion.<p>In a limiter the release should "
    u"be short, say about 10 ms. With longer ones it may start pumping, because each peak keeps it working for too "
    u"long.";
inline constexpr char16_t kReleasemode[] =
    u"<name>Release mode</name> defines how long the release takes. <value>Manual</value> always uses the release "
    u"time, which suits signals of a constant character. The other modes choose a time between attack and release for "
    u"each frequency.<p><value>Automatic</value> and <value>Automatic fast</value> make the release longer while the "
    u"level is above the threshold, and shorter while it is below. <reference>Auto speed</reference> defines how "
    u"quickly. Automatic fast always moves at full speed, Automatic the faster the farther the level is from the "
    u"threshold.<p><value>Linear 1</value> and <value>Linear 2</value> use a longer release for a higher level, so "
    u"loud passages are compressed more. Linear 1 usually provides the longer times.<p><value>Opto</value> is the "
    u"opposite: a higher level causes a shorter release, so there is less compression.<p><example>In a full drum set, "
    u"for example, the hi-hat is sharp and short and wants a short release. The bass drum has a long decay and wants "
    u"a longer one.</example>";
inline constexpr char16_t kSpeed[] =
    u"<name>Auto speed</name> defines how quickly the automatic release modes change the release time: the highest "
    u"change in one second. The other modes do not use it.<p><example>At 500 ms, for example, the release time can "
    u"grow by 500 ms in each second in which the signal exceeds the lowest threshold.</example>";
inline constexpr char16_t kPeakhold[] =
    u"<name>Peak hold</name> defines how long the signal level stays near its maximum. It can be used to improve "
    u"gating.";
inline constexpr char16_t kRmslength[] =
    u"<name>RMS length</name> defines the time over which the level is averaged. Longer times respond more slowly. At "
    u"the minimum, <value>Peak</value>, every peak counts.";
inline constexpr char16_t kLookahead[] =
    u"<name>Look-ahead</name> delays the sound behind its analysis, so that the processor responds to transients "
    u"earlier. This is useful for mastering. Leave it disabled for playing and recording.";
inline constexpr char16_t kGateGroup[] =
    u"<name>Gate panel</name> contains the parameters of the noise gate, which silences each frequency while it is "
    u"below the threshold.";
inline constexpr char16_t kGatethreshold[] = u"<name>Threshold</name> defines the level below which the gate closes.";
inline constexpr char16_t kGatesize[] =
    u"<name>Size</name> defines how far below the threshold the gate is fully closed.";
inline constexpr char16_t kGateknee[] =
    u"<name>Knee</name> rounds the corners of the gate's shape, so that it opens and closes more gradually.";
inline constexpr char16_t kGatebottom[] =
    u"<name>Bottom</name> defines the volume that is left when the gate is fully closed. In most cases you leave this "
    u"<value>silence</value>.";
inline constexpr char16_t kProcessor1Group[] =
    u"<name>Processor 1 panel</name> contains the parameters of the primary processor, which can behave like a "
    u"compressor or an expander.";
inline constexpr char16_t kThreshold1[] =
    u"<name>Threshold</name> defines the signal level above which the processor acts. A downward expander acts below "
    u"it.";
inline constexpr char16_t kRatio1[] =
    u"<name>Ratio</name> defines how much the signal is compressed above the threshold. At 2 : 1, for example, a "
    u"signal that exceeds the threshold by 10 dB still exceeds it by 5 dB afterwards. Values like 1 : 1.50 expand "
    u"instead.";
inline constexpr char16_t kKneesize1[] =
    u"<name>Knee size</name> rounds the shape around the threshold, so that the processing begins more gradually.";
inline constexpr char16_t kRange1[] =
    u"<name>Range</name> defines how many decibels above the threshold the ratio acts. Beyond that the original ratio "
    u"is restored.";
inline constexpr char16_t kProcessor2Group[] =
    u"<name>Processor 2 panel</name> contains the parameters of the secondary processor. It works like Processor 1.";

}  // namespace QuellformHelp
