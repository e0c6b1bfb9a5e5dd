/*
 * Loads hand-written settings documents into a plugin and checks what it holds and saves
 * afterwards. One document carries a wide range of keys and has to survive a load followed by a
 * save. The other uses older spellings and leaves much out; it is loaded on top of the first,
 * which shows what a missing key does to a value already set. The fixture passes each text to
 * LoadState as a memory stream, and Save returns the tree that the checks read.
 */
#include <gmock/gmock.h>

#include "adapter/TestPlugin.h"
#include "io/YMemoryStream.h"

// Documents as projects of several ages hold them, written by hand. Whoever changes a key or a form here loses settings
// of users.
namespace {

// The root holds the settings of the current state, chosen by PresetIndex, and a Preset element
// those of another one: parametergain is -3 for state 2 and 12 for state 0, and the two must not
// mix. A key added here must also be written by the plugin, or the comparison of the texts fails.
constexpr char kWholeProject[] = R"XML(<?xml version="1.0" encoding="utf-8"?>
<settings AGC="1" PresetIndex="2" Version="461056" ChannelMode="Mono" ControllersEnabled="1" NoteControllersEnabled="1"
    Bypass="1" MaxLFOBlockSize="64" CurrentPresetIndex="4"
    parameterqualityEnum="Medium" parameterresolution="0.02" parametersmooth="0.1" parameterprocessingsmooth="0.15"
    parameterslope="4.5" parameterusemaximum="1" parametergain="-3" parameteroutputgain="6.25" parametersubgain="1.5"
    parameterdepth="0.75" parametershapemodeEnum="Squared" parameterattack="0.02" parameterrelease="0.3"
    parameterreleasemodeEnum="Linear 2" parameterspeed="2" parameterpeakhold="0.1" parameterrmslength="0.01"
    parameterlookahead="0.05" parameterGate="1" parametergatethreshold="0.03" parametergatesize="12"
    parametergateknee="0.5" parametergatebottom="0.005" parameterProcessor1="0" parameterthreshold1="0.01"
    parameterratio1="3" parameterkneesize1="0.4" parameterrange1="48" parameterProcessor2="1"
    parameterthreshold2="0.2" parameterratio2="0.75" parameterkneesize2="0.6" parameterrange2="24"
    LinkChannels="0.5" SideChainPlay="1" SideChainSecondaryChannel="1" LookAheadDelay="3" TrueRMS="0"
    EnabledSideChain="1" DynamicsPsychoAcousticPrefiltering="1" ThreePhaseFiltering="1" SideChainEqEnabled="1"
    EnabledCustomShape="1" Expander1="1" Expander2="1" AttackMode="Custom (logarithmic)" ReleaseMode="Medium"
    ShowEqualizerGraph="1" ShowThresholdGraph="1" LastThreshold="-80" SideChain="1">
  <Preset0 CurrentPresetIndex="1" parametergain="12"/>
  <PreviousNextPresetController Enabled="1" Controller="130" Channel="16"/>
  <graph SnapToGridX="1">
    <Point Flags="13"/>
    <Point Flags="12" SmoothX1="0.25" x="0.5" y="0.125" c="0.5"/>
    <Point Flags="13" x="1" y="0.75"/>
  </graph>
  <CustomShapes>
    <CustomAttackShape><Point Flags="13" y="1"/><Point Flags="13" x="1" y="0.5"/></CustomAttackShape>
    <CustomReleaseShape><Point Flags="13" y="0.25"/><Point Flags="13" x="1" y="1"/></CustomReleaseShape>
  </CustomShapes>
  <Equalizer><Point Flags="13" x="1.5" y="-6"/><Point Flags="13" x="4" y="-12"/></Equalizer>
  <ThresholdGraph><Point Flags="13" x="1.5" y="-20"/><Point Flags="13" x="4" y="-40"/></ThresholdGraph>
  <Controllers>
    <Controller0 Enabled="1" ParameterName="General parameters - Output gain" FullRange="4" MaxValue="1"/>
    <Controller31 Enabled="1" ParameterName="MultiParameter 1" Value="0.25" MaxValue="0.75" Range="0.5" Channel="3"
      Controller="129" FullRange="1" Invert="1"/>
  </Controllers>
  <NoteControllers>
    <NoteController7 Enabled="1" ParameterName="Gate - Size" Mode="Switch (all octaves)" Channel="2" Note="60"
      Value="0.25" MaxValue="0.75"/>
  </NoteControllers>
  <MultiParameters>
    <MultiParameter0 Name="Body" Enabled="1" Group="Tone" Info="More of it" Mode="Trigger" ValueMode="By first parameter"
        SwitchTime="2.5" Value="0.25" DefaultValue="0.125" SwitchPosition="0.75" SwitchDirection="-1">
      <Parameter ParameterName="Gate - Size" Value="0.25" MaxValue="0.75" Range="0.5" FullRange="3" Invert="1"
          ShapeEnabled="1">
        <Shape><Point Flags="13" y="0.5"/><Point Flags="13" x="1" y="1"/></Shape>
      </Parameter>
      <Parameter ParameterEnabled="0" ParameterName="Custom shape - Point 2 Y" FullRange="0" UseFirstRange="1">
        <Shape><Point Flags="13"/><Point Flags="13" x="1" y="1"/></Shape>
      </Parameter>
    </MultiParameter0>
    <MultiParameter3 Mode="Banks" ValueMode="Percents" Value="1" BankCount="3">
      <Parameter ParameterName="Gate - Size" FullRange="0" Interpolate="0">0000803E0000003F0000403F
        <Shape><Point Flags="13"/><Point Flags="13" x="1" y="1"/></Shape>
      </Parameter>
    </MultiParameter3>
  </MultiParameters>
  <ActivePreset Edit="1" CurrentActivePreset="2"/>
  <IdleParameters>
    <Parameter Name="MultiParameter 2" Value="0.25"/>
    <Parameter Name="MIDI controllers - Controller 5 Range" Value="0.75"/>
    <Parameter Name="Preset trigger - next" Value="1"/>
  </IdleParameters>
</settings>)XML";

// From before versions, choices by name, active presets and several targets.
constexpr char kOldProject[] = R"XML(<?xml version="1.0" encoding="utf-8"?>
<settings EnableSurroundProcessing="0" parameterquality="1" parametergain="30" parameterProcessor2="1">
  <graph><Point fixed="1"/><Point fixed="1" x="1" y="0.5"/></graph>
  <Controllers>
    <Controller3 Enabled="1" ParameterName="Output gain (General parameters)" MaxValue="0.5"/>
  </Controllers>
  <NoteControllers>
    <NoteController0 Enabled="1" ParameterName="general parameters - input gain" Logarithmic="0"/>
  </NoteControllers>
  <MultiParameters>
    <MultiParameter1 Name="Old" Value="0.25" MaxValue="0.75" FullRange="4" ParameterName="Dry/wet (General parameters)"/>
  </MultiParameters>
</settings>)XML";

// Load can be called more than once in a test; a later document then meets whatever the earlier
// one left in the plugin.
class StateDocument : public testing::Test {
protected:
    void Load(std::string_view text) {
        YMemoryStream stream(std::as_bytes(std::span(text)));
        plugin.LoadState(stream);
    }

    // Declared before the plugin, so that the module instance exists when the plugin is
    // constructed and is released only after its destruction.
    TestLibrary library;
    TestPlugin plugin;
};

}  // namespace

// Parses the text once into a bare tree and once through the plugin. ToText formats both trees, so
// the line breaks and indents of the literal don't count, while a lost key or a changed value
// does.
TEST_F(StateDocument, KeepsEveryKeyOfAProject) {
    YXMLItem project;
    // The string_view ends before the terminating zero; a span made from the array itself would
    // include it.
    YMemoryStream stream(std::as_bytes(std::span(std::string_view(kWholeProject))));
    project.LoadCompressed(stream);
    Load(kWholeProject);
    YXMLItem saved = plugin.Save();
    // Starts at 1 because the project holds Preset0, which therefore has to come back and stays in
    // the comparison.
    for (int i = 1; i < 8; i++)  // states that the project doesn't hold
        saved.RemoveSubItemsNamed(u"Preset" + YString::FromInteger(i));
    saved.RemoveSubItemsNamed(u"SideChainEq");  // an equalizer of its own, which starts anew here
    EXPECT_EQ(ToText(saved), ToText(project));
}

// The first load fills the plugin with unusual values, so that a value which the old project
// doesn't mention shows whether it was reset or kept.
TEST_F(StateDocument, ReadsProjectsOfOldVersions) {
    Load(kWholeProject);
    Load(kOldProject);
    // Positions run from 0 to 1. The number 1 in parameterquality gives 0.5, and a parametergain
    // of 30 reaches the top. Output gain and Processor 1 are missing from the old project, so
    // their 6.25 and 0 from the first one must give way to 0.5 and 1.
    const std::pair<const char16_t*, double> positions[] = {
        {u"Spectrum - Quality", 0.5},
        {u"General parameters - Input gain", 1},
        {u"General parameters - Output gain", 0.5},
        {u"Processor 1 - Processor 1", 1},
        {u"Processor 2 - Processor 2", 1},
    };
    for (const auto& [name, position] : positions)
        EXPECT_EQ(plugin.GetParameter(plugin.FindParameterIndexExact(YString(name))), position) << YString(name);

    // The old form puts the group in brackets after the name, and has to find the same parameter
    // as the form with the group in front. Without FullRange the range mode becomes UpOnly.
    const YMIDIControllerRecord& controller = plugin.controllers.controllers[3];
    EXPECT_EQ(plugin.GetParameterID(controller.target), u"General parameters - Output gain");
    EXPECT_EQ(controller.rangeMode, YRangeMode::UpOnly);
    // The name is in lower case and still has to match. Logarithmic="0" stands where newer
    // documents have Mode, and is read as Linear.
    const YNoteControllerRecord& noteController = plugin.controllers.noteControllers[0];
    EXPECT_EQ(plugin.GetParameterID(noteController.target), u"General parameters - Input gain");
    EXPECT_EQ(noteController.mode, YNoteControllerMode::Linear);
    // Here the target stands in attributes of the multiparameter itself instead of Parameter
    // elements, and must become a list of one.
    const YMultiParameterSettings multi = plugin.multiParameters[1].GetSettings();
    ASSERT_EQ(multi.targets.size(), 1);
    EXPECT_EQ(plugin.GetParameterID(multi.targets[0].index), u"General parameters - Dry/wet");
    // Value 0.25 and MaxValue 0.75 have their middle at 0.5, the result expected for position 0.5.
    EXPECT_EQ(multi.GetPosition(0, 0.5), 0.5);
    // The first project had set up this multiparameter; the old one doesn't list it, so loading
    // has to clear it.
    EXPECT_FALSE(plugin.multiParameters[0].GetSettings().IsUsed());

    const YXMLItem saved = plugin.Save();
    // Keys missing from the old project fall into two groups. ChannelMode, AttackMode and
    // ReleaseMode, for example, lose the values of the first project, but PresetIndex and
    // CurrentPresetIndex keep their 2 and 4.
    const std::pair<const char16_t*, const char16_t*> attributes[] = {
        {u"Version", u"328448"},       {u"ChannelMode", u"Left + Right"},
        {u"ControllersEnabled", u""},  {u"Bypass", u""},
        {u"MaxLFOBlockSize", u""},     {u"AttackMode", u"Fast"},
        {u"ReleaseMode", u"Slow"},     {u"PresetIndex", u"2"},
        {u"CurrentPresetIndex", u"4"},
    };
    for (const auto& [name, value] : attributes)
        EXPECT_EQ(saved.GetAttribute(name), value) << YString(name);
    EXPECT_EQ(saved.GetRequiredSubItem(u"ActivePreset").GetAttribute(u"Edit"), u"1");
}
