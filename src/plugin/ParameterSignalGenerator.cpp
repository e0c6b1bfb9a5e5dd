/*
 * Offers the settings of a signal generator to the host as one flat list of places. Tables of rows
 * describe each setting and how to reach its field. Find turns a place into a row and an array
 * index, and reading, writing, naming and numbering build on that. Edits take the opposite way:
 * SendEdit computes places from the kind of edit and its index, so its arithmetic must agree with
 * the tables. Randomize writes to the settings directly, under the generator's lock, and asks the
 * effect for an update afterwards.
 */
#include "plugin/ParameterSignalGenerator.h"

#include <algorithm>
#include <cmath>

#include "core/YRandom.h"
#include "plugin/YPlugin.h"

namespace {

// Some names occur twice, so the number is understood, too.
std::optional<double> ReadStepShape(const YString& text) {
    // Where a name occurs twice, the first shape with it wins; the later one can be reached only
    // by its number.
    for (int shape = 0; shape < YStepShapeTable::kShapes; shape++)
        if (YSameName(YStepShapeTable::GetName(shape), text))
            return shape;
    // The number is not checked for its range here; RoundToStepShape limits it when the value is
    // stored.
    return YReadNumber(text);
}

// Gives a valid index of the shape table for any finite value of the setting. The setting's range
// ends at kShapes, one above the last index, so without the clamp its top position would read past
// the table.
int RoundToStepShape(double value) {
    return std::clamp(static_cast<int>(std::floor(value + 0.5)), 0, YStepShapeTable::kShapes - 1);
}

constexpr YUnit kStepShape = {
    [](double value) { return YString::FromConstant(YStepShapeTable::GetName(RoundToStepShape(value))); },
    ReadStepShape};

// A field of the settings, by the members that lead there; of an array the element with that index.
struct Field {
    // Plain function pointers, so that the tables of rows can be constants. For a field that is no
    // array the index is ignored.
    double (*get)(const YSignalSettings&, int index);
    void (*set)(YSignalSettings&, int index, double value);
};

// Applies the member pointers one after another, as in settings.*operations.*phase. If what it
// reaches can be indexed, it returns the element, otherwise the field itself, and always by
// reference, so that one function serves reading and writing.
template <auto... members>
auto& Follow(auto& settings, int index) {
    auto& field = (settings.*....*members);
    if constexpr (requires { field[index]; })
        return field[index];
    else
        return field;
}

template <auto... members>
constexpr Field kField = {
    [](const YSignalSettings& settings, int index) -> double { return Follow<members...>(settings, index); },
    [](YSignalSettings& settings, int index, double value) {
        auto& field = Follow<members...>(settings, index);
        // An int field is taken for a step shape: it is rounded and limited to the table. Another
        // int setting would need a branch of its own here. Other types are just converted.
        if constexpr (std::is_same_v<decltype(field), int&>)
            field = RoundToStepShape(value);
        else
            field = static_cast<std::remove_reference_t<decltype(field)>>(value);
    }};

struct Row {
    YModulatorSetting setting;
    Field field;
};

using S = YSignalSettings;
using O = YSignalOperations;
using H = YSignalHarmonics;
constexpr const YUnit* kPercent = &YUnit::Percent;

// The order of the rows in each table is the order of the places, so a row put in between would
// move all that follow it.
constexpr Row kShapeRows[] = {
    {{u"Shape", &YUnit::Shape, 0, 15}, kField<&S::shape>},
    {{u"Custom morph", kPercent}, kField<&S::envelopeDepth>},
    {{u"Step sequencer", kPercent}, kField<&S::stepDepth>},
    {{u"Smoothness", kPercent}, kField<&S::smoothness>},
};
constexpr Row kStepLevelRows[] = {{{u"Value {0}", kPercent, -1, 1}, kField<&S::steps, &YStepArray::levels>}};
constexpr Row kStepShapeRows[] = {
    {{u"Shape {0}", &kStepShape, 0, YStepShapeTable::kShapes}, kField<&S::steps, &YStepArray::shapes>}};
constexpr Row kTransformationRows[] = {
    {{u"Phase", kPercent, -1, 1}, kField<&S::operations, &O::phase>},
    {{u"Skew", kPercent, -1, 1}, kField<&S::operations, &O::skew>},
    {{u"Full skew", kPercent, -1, 1}, kField<&S::operations, &O::fullSkew>},
    {{u"Halve", kPercent, -1, 1}, kField<&S::operations, &O::halve>},
};
// Level and phase alternate, which SendEdit relies on when it doubles the index.
constexpr Row kShapeHarmonicRows[] = {
    {{u"Level {0}", kPercent, -1, 1}, kField<&S::operations, &O::harmonicLevels>},
    {{u"Phase {0}", kPercent}, kField<&S::operations, &O::harmonicPhases>},
};
constexpr Row kGeneratorRows[] = {
    {{u"Generator - Harmonicity", kPercent, -1, 1}, kField<&S::harmonics, &H::harmonicity>},
    {{u"Generator - Slope", kPercent, -1, 1}, kField<&S::harmonics, &H::slope>},
    {{u"Generator - Fullness", kPercent}, kField<&S::harmonics, &H::fullness>},
    {{u"Generator - Fundamental minimum", kPercent}, kField<&S::harmonics, &H::fundamentalMinimum>},
    {{u"Generator - Sample ratio", kPercent}, kField<&S::harmonics, &H::sampleRatio>},
    {{u"Post-processor - Sharpen", kPercent, -1, 1}, kField<&S::harmonics, &H::sharpen>},
    {{u"Post-processor - Noise", kPercent}, kField<&S::harmonics, &H::noise>},
    {{u"Post-processor - Clean", kPercent}, kField<&S::harmonics, &H::clean>},
    {{u"Post-processor - Compress", kPercent}, kField<&S::harmonics, &H::compress>},
    {{u"Post-processor - Harmonize", kPercent}, kField<&S::harmonics, &H::harmonize>},
};
constexpr Row kHarmonicRows[] = {
    {{u"Harmonics - Level {0}", kPercent}, kField<&S::harmonics, &H::magnitudes>},
    {{u"Harmonics - Phase {0}", kPercent}, kField<&S::harmonics, &H::phases>},
};

// Where each kind of setting begins. Automation knows the places, so they never change.
enum FirstPlace {
    // The distance to the next value, divided by the number of rows, tells how many elements a
    // kind has: 32 step levels from 4 to 35, and 64 harmonics with two places each from 96 to 223.
    kShape = 0,
    kStepLevels = 4,
    kStepShapes = 36,
    kTransformations = 68,
    kShapeHarmonics = 72,
    kGenerator = 86,  // from here on only with harmonics
    kHarmonics = 96,
    kEnd = 224,
};

// The rows repeat until the next kind begins.
constexpr struct Kind {
    // Must rise from entry to entry and begin with 0, since FindKind searches from the end.
    int first;
    std::span<const Row> rows;
    std::u16string_view group;  // in identifiers
} kKinds[] = {{kShape, kShapeRows, u""},
              {kStepLevels, kStepLevelRows, u"Step sequencer"},
              {kStepShapes, kStepShapeRows, u"Step sequencer"},
              {kTransformations, kTransformationRows, u"Transformations"},
              {kShapeHarmonics, kShapeHarmonicRows, u"Shape harmonics"},
              {kGenerator, kGeneratorRows, u""},
              {kHarmonics, kHarmonicRows, u""}};

// Walks back to the last kind that begins at or before the place. The place must not be negative:
// only the kind that begins at 0 stops the walk.
const Kind& FindKind(int place) {
    const Kind* kind = std::end(kKinds) - 1;
    while (kind->first > place)
        kind--;
    return *kind;
}

struct Place {
    const Row& row;
    int index;
};

// Place 75, for example, lies 3 behind the start of the shape harmonics at 72. With two rows, 3 %
// 2 selects the phase and 3 / 2 gives index 1, so it is "Phase 2".
Place Find(int place) {
    const Kind& kind = FindKind(place);
    const int offset = place - kind.first, rows = static_cast<int>(kind.rows.size());
    return {kind.rows[offset % rows], offset / rows};
}

}  // namespace

// Without harmonics the list ends at kGenerator, and all places before that mean the same in both
// cases. The type of the modulator must fit its object, as the cast does not check it.
ParameterSignalGenerator::ParameterSignalGenerator(YAudioPlugin& plugin, YPlugin& effect,
                                                   const YSpecialParameterInfo& modulator)
    : ParameterModulator(
          plugin, effect, modulator,
          modulator.type == YSpecialParameterInfo::Type::SignalGeneratorWithHarmonics ? kEnd : kGenerator),
      generator_(static_cast<YSignalGenerator&>(*modulator.object)) {
    generator_.onEdited.AddHandler(this, &ParameterSignalGenerator::SendEdit);
}

const YModulatorSetting& ParameterSignalGenerator::GetSetting(int place) const { return Find(place).row.setting; }

// Counts from 1 for the user, while the index counts from 0.
int ParameterSignalGenerator::GetNumber(int place) const { return Find(place).index + 1; }

// The group of the kind keeps settings with similar names apart. Since the names are part of the
// identifier, another wording in a row or a kind changes the identifier as well.
YString ParameterSignalGenerator::GetParameterID(int place) const {
    const YString group = YJoinWithDash(GetGroup(), YString::FromConstant(FindKind(place).group));
    return YJoinWithDash(group, GetParameterName(place));
}

double ParameterSignalGenerator::GetValue(int place) const {
    const auto [row, index] = Find(place);
    const YLockGuard guard(generator_.GetLock());
    return row.field.get(generator_.settings, index);
}

void ParameterSignalGenerator::SetValue(int place, double value) {
    const auto [row, index] = Find(place);
    const YLockGuard guard(generator_.GetLock());
    row.field.set(generator_.settings, index, value);
}

// Translates an edit into the places that it touches. The index of the edit counts from 0 within
// its kind.
void ParameterSignalGenerator::SendEdit(const YOnSignalEditParams& edit) {
    const auto send = [this](int first, int count = 1) {
        // Stops at the number of places that this generator offers, so edits of harmonics send
        // nothing where the effect has none.
        for (int place = first; place < std::min(first + count, GetCount()); place++)
            SendAutomation(place);
    };
    switch (edit.kind) {
        case YSignalEdit::Shape:
            return send(kShape, kStepLevels - kShape);
        case YSignalEdit::Phase:
            return send(kTransformations);
        case YSignalEdit::Transformation:
            return send(kTransformations, kShapeHarmonics - kTransformations);
        case YSignalEdit::CustomShape:
            return;
        case YSignalEdit::HarmonicsGenerator:
            return send(kGenerator, kHarmonics - kGenerator);
        case YSignalEdit::StepLevel:
            return send(kStepLevels + edit.index);
        case YSignalEdit::StepShape: {
            const int place = kStepShapes + edit.index;
            return SendAutomationValueWithChange(place, GetParameter(place));
        }
        case YSignalEdit::ShapeHarmonicLevel:
            // Index 3, for example, is place 72 + 6 = 78 for the level and 79 for the phase.
            return send(kShapeHarmonics + 2 * edit.index);
        case YSignalEdit::ShapeHarmonicPhase:
            return send(kShapeHarmonics + 2 * edit.index + 1);
        case YSignalEdit::HarmonicMagnitude:
            return send(kHarmonics + 2 * edit.index);
        case YSignalEdit::HarmonicPhase:
            return send(kHarmonics + 2 * edit.index + 1);
    }
}

// Steps and transformations are somebody's own work and stay.
void ParameterSignalGenerator::Randomize(double amount) {
    // The number of places tells whether there are harmonics, as the constructor has chosen it by
    // the modulator's type.
    const bool hasHarmonics = GetCount() > kGenerator;
    {
        // Covers both changes, so that nobody who takes this lock sees a new shape with old
        // harmonics. It is released before the sample is analysed.
        const YLockGuard guard(generator_.GetLock());
        RandomizeShape(amount);
        if (hasHarmonics)
            generator_.RandomizeHarmonics(amount);
    }
    if (hasHarmonics)
        generator_.AnalyseSample();
    // Comes last, because the effect computes the modulator from the settings as they are at its
    // next update.
    RequestUpdate();
}

// The caller holds the generator's lock.
void ParameterSignalGenerator::RandomizeShape(double amount) {
    // The highest shape must equal the maximum of the row "Shape", or the positions would not
    // match.
    constexpr double kHighestShape = 15, kRare = 20;
    YSignalSettings& settings = generator_.settings;
    // Moves a position by up to the amount in either direction. From 0.2 with an amount of 0.5 it
    // lands between -0.3 and 0.7, and what falls below 0 becomes 0.
    const auto near = [amount](double position) {
        return std::clamp(position + amount * (2 * YRandom::Draw01() - 1), 0.0, 1.0);
    };
    settings.shape = near(settings.shape / kHighestShape) * kHighestShape;
    // Drawn anew whatever the amount is, unlike its neighbours.
    settings.envelopeDepth = YRandom::Draw01();
    // A partial amount moves the depth by at most a quarter of it. The full amount draws it anew,
    // and the high power keeps it near 0: only about 3 of 100 draws exceed 0.5.
    settings.stepDepth = amount < 1 ? std::clamp(settings.stepDepth + amount * (YRandom::Draw01() - 0.5) / 2, 0.0, 1.0)
                                    : std::pow(YRandom::Draw01(), kRare);
}
