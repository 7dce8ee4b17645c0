/*
 * Works out what a variant shows and how its hit points fall into layers, from the entries of its
 * definition, displayFlag and hp. The flag selects entries by bit, except in a Serial variant,
 * where all of them take part in order. SyncDefinition and SetDisplay recalculate totalHp, since
 * both can change which entries count, but they leave hp alone. The definition must be set before
 * the methods that read it are called.
 */
#include "MatchGame/Board/BlockModel.h"

namespace MatchGame {

namespace {

bool IsIncluded(const VariantDefinition &definition, uint64_t displayFlag, size_t index) {
    // The flag has 64 bits, so entry 64 shares bit 0 with the first entry.
    return definition.displayType == DisplayType::Serial || (displayFlag >> (index % 64) & 1);
}

// Visits the entries that the flag selects, in order, until goesOn returns false.
template <typename Visitor>
void ForEachIncluded(const VariantDefinition &definition, uint64_t displayFlag, Visitor goesOn) {
    for (size_t i = 0; i < definition.data.size(); i++) {
        if (IsIncluded(definition, displayFlag, i) && !goesOn(definition.data[i]))
            return;
    }
}

}

void Variant::SyncDefinition(const VariantDefinition &newDefinition) {
    definition = &newDefinition;
    name = newDefinition.Id();
    index = newDefinition.index;
    hasColor = newDefinition.hasColor;
    CalculateTotalHp();
}

void Variant::SetDisplay(uint64_t flag) {
    displayFlag = flag;
    CalculateTotalHp();
}

void Variant::SetDisplay(int bit, bool enabled, bool reset) {
    if (!IsInside(bit, 64))
        return;
    const uint64_t mask = uint64_t(1) << bit;
    // With the flag 0110, enabling bit 0 gives 0111, or 0001 if reset is set, since reset drops
    // all other bits.
    const uint64_t others = reset ? 0 : displayFlag & ~mask;
    SetDisplay(enabled ? others | mask : others);
}

bool Variant::ShouldDisplay(int bit) const { return IsIncluded(*definition, displayFlag, static_cast<size_t>(bit)); }

void Variant::CalculateTotalHp() {
    totalHp = 0;
    ForEachIncluded(*definition, displayFlag, [&](const VariantData &data) {
        totalHp += data.hp;
        return true;
    });
}

int Variant::CompleteLayers(int hitPoints) const {
    int layers = 0;
    int sum = 0;
    ForEachIncluded(*definition, displayFlag, [&](const VariantData &data) {
        sum += data.hp;
        // Only layers that the hit points cover in full are counted. Layers of 2, 3 and 1 with 5
        // points sum to 2, 5 and 6, which gives 2.
        layers += sum <= hitPoints;
        return sum <= hitPoints;
    });
    return layers;
}

// Returns how many layers break and leaves in damage what is left over. With layers of 2 and 3 and
// 5 hp, a damage of 3 breaks one layer and leaves 0; a damage of 7 breaks both and leaves 2. A dry
// run spares hp but still changes damage. A Switch variant counts as one layer, which breaks only
// when hp is used up.
int Variant::DecrementHp(int &damage, bool dryRun) {
    const bool isSwitch = definition->displayType == DisplayType::Switch;
    const int before = isSwitch ? 1 : CompleteLayers(hp);
    if (damage < hp) {
        const int left = hp - damage;
        damage = 0;
        if (!dryRun)
            hp = left;
        return isSwitch ? 0 : std::max(0, before - CompleteLayers(left));
    }
    damage -= hp;
    if (!dryRun)
        hp = 0;
    return before;
}

void Variant::Finalize(RandomGenerator &random) {
    BlockDataField *wantsRandom = FindDataField(dataFields, BlockDataField::Key::RandomSubvariant);
    const bool isRandom = wantsRandom && wantsRandom->value != 0;
    // A display that has been chosen already stays, unless the data field asks for a random one.
    if (!isRandom && displayFlag != 0)
        return;
    switch (definition->displayType) {
    case DisplayType::Switch:
        SetDisplay(random.NextInt(0, static_cast<int32_t>(definition->data.size())), true, true);
        break;
    case DisplayType::Parallel:
    case DisplayType::ParallelInverse:
        if (displayFlag == 0)
            SetDisplay(2);
        break;
    case DisplayType::Serial:
        break;
    }
    if (isRandom)
        wantsRandom->value = 0;
}

const VariantData *Variant::CurrentData() const {
    const VariantData *current = nullptr;
    int sum = 0;
    ForEachIncluded(*definition, displayFlag, [&](const VariantData &data) {
        current = &data;
        sum += data.hp;
        switch (definition->displayType) {
        case DisplayType::Serial:
            // Stops at the entry whose running sum reaches hp: with layers of 2 and 3, 2 hp gives
            // the first and 3 hp the second. Switch takes the first selected entry, the other
            // types the last. If none is selected, the result is null.
            return sum < hp;
        case DisplayType::Switch:
            return false;
        default:
            return true;
        }
    });
    return current;
}

const EffectorDefinition *Variant::GetBreakEffector() const {
    const VariantData *current = CurrentData();
    return current ? current->breakEffector.Get() : nullptr;
}

bool Variant::EqualsVariant(const Variant &other) const {
    return std::equal(dataFields.begin(), dataFields.end(), other.dataFields.begin(), other.dataFields.end()) &&
           name == other.name && index == other.index && hp == other.hp && totalHp == other.totalHp &&
           displayFlag == other.displayFlag && definition->breakSoundIndex == other.definition->breakSoundIndex;
}

}
