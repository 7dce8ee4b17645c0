#include "LevelEditor/Board/NumberedLists.h"

#include "LevelEditor/Files/AssetStore.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Mechanics/Movers/RotateBreaker.h"

#include <algorithm>

namespace LevelEditor {

using namespace MatchGame;
using Entry = NumberedLists::Entry;

// --- The lists ---

namespace {

Entry ToEntry(const Ref<DataAsset> &asset) { return {.asset = asset}; }
Entry ToEntry(const RotateBreakerConfigDefinition::Sequence &sequence) {
    std::string text = sequence.name + ":";
    for (const Directions::Key direction : sequence.sequence)
        text += " " + NameOf(direction);
    return {.text = text};
}

// False for another kind of asset.
template <typename Config, auto list>
bool Read(const DataAsset &asset, std::vector<Entry> &entries) {
    const auto *const config = dynamic_cast<const Config *>(&asset);
    if (config) {
        for (const auto &entry : config->*list)
            entries.push_back(ToEntry(entry));
    }
    return config;
}

constexpr struct {
    BlockDataField::Key key;
    bool (*read)(const DataAsset &asset, std::vector<Entry> &entries);
} kinds[]{{BlockDataField::Key::FactoryId, &Read<FactoriesConfigDefinition, &FactoriesConfigDefinition::factories>},
          {BlockDataField::Key::SequenceId,
           &Read<RotateBreakerConfigDefinition, &RotateBreakerConfigDefinition::sequenceList>},
          {BlockDataField::Key::GoalContainerId,
           &Read<GoalContainerConfigDefinition, &GoalContainerConfigDefinition::goalDetectors>},
          {BlockDataField::Key::AbstractsId, &Read<AbstractsConfig, &AbstractsConfig::abstractsBlockerDefinitions>}};

// None where it is no place in a list.
std::optional<size_t> KindOf(BlockDataField::Key key) {
    for (size_t i = 0; i < std::size(kinds); i++) {
        if (kinds[i].key == key)
            return i;
    }
    return {};
}

}

NumberedLists::Orders NumberedLists::Find(const BoardStateDefinition &state) {
    const AssetStore &store = AssetStore::Current();
    Orders orders;
    for (size_t i = 0; i < orders.size(); i++) {
        std::vector<Entry> entries;
        // Of two of a kind the first one counts.
        const auto list = std::ranges::find_if(
            state.definitions, [&](const Ref<DataAsset> &each) { return each && kinds[i].read(*each, entries); });
        if (list != state.definitions.end() && store.EditedWith(**list) == store.EditedWith(state))
            orders[i] = {*list, NumbersOf(entries, last[i].list == *list ? last[i].numbers : std::vector<int32_t>())};
    }
    return last = orders;
}

std::vector<int32_t> NumberedLists::NumbersOf(const std::vector<Entry> &entries, const std::vector<int32_t> &before) {
    std::vector<int32_t> numbers(entries.size(), -1);
    const auto isFree = [&](int32_t number) { return number >= 0 && !std::ranges::count(numbers, number); };
    const auto formerAt = [&](size_t place) { return place < before.size() ? before[place] : -1; };
    for (size_t i = 0; i < entries.size(); i++) {
        if (formerAt(i) >= 0 && known[size_t(formerAt(i))] == entries[i])
            numbers[i] = formerAt(i);
    }
    // What has moved, or is back.
    for (size_t i = 0; i < entries.size(); i++) {
        for (int32_t number = 0; number < std::ssize(known) && numbers[i] < 0 && !entries[i].IsEmpty(); number++) {
            if (known[size_t(number)] == entries[i] && isFree(number))
                numbers[i] = number;
        }
    }
    for (size_t i = 0; i < entries.size(); i++) {
        if (numbers[i] >= 0)
            continue;
        // A sequence is changed where it stands.
        const bool isSame = !entries[i].text.empty() && isFree(formerAt(i));
        numbers[i] = isSame ? formerAt(i) : int32_t(known.size());
        if (!isSame)
            known.emplace_back();
        known[size_t(numbers[i])] = entries[i];
    }
    return numbers;
}

// --- Places ---

template <typename Block>
static void AddFields(Block &block, NumberedLists::Fields &found) {
    const auto add = [&](auto &fields) {
        for (BlockDataField &field : fields) {
            if (KindOf(field.key))
                found.push_back(&field);
        }
    };
    add(block.dataFields);
    for (auto &variant : block.variants)
        add(variant.dataFields);
}

NumberedLists::Fields NumberedLists::FieldsOf(BlockData &block) {
    Fields fields;
    AddFields(block, fields);
    return fields;
}
NumberedLists::Fields NumberedLists::FieldsOf(BoardModel &board) {
    Fields fields;
    board.ForEachBlock([&](BlockModel &block) { AddFields(block, fields); });
    return fields;
}

int32_t NumberedLists::PlaceOf(int32_t place, const std::vector<int32_t> &before,
                               const std::vector<int32_t> &now) const {
    constexpr int32_t firstGone = -2;
    const int32_t number = place <= firstGone                        ? firstGone - place
                           : IsInside(place, int32_t(before.size())) ? before[size_t(place)]
                                                                     : -1;
    // Blocks may come before what they refer to.
    if (!IsInside(number, int32_t(known.size())))
        return place;
    auto found = std::ranges::find(now, number);
    // It may be listed twice.
    if (const Entry &entry = known[size_t(number)]; found == now.end() && !entry.IsEmpty())
        found = std::ranges::find_if(now, [&](int32_t other) { return known[size_t(other)] == entry; });
    return found == now.end() ? firstGone - number : int32_t(found - now.begin());
}

bool NumberedLists::Renumber(const Fields &fields, const Orders &before, const Orders &now) const {
    bool hasChanged = false;
    for (BlockDataField *const field : fields) {
        const size_t kind = *KindOf(field->key);
        // Another list begins with what the former one had.
        if (!now[kind].list || before[kind].list != now[kind].list)
            continue;
        const int32_t place = PlaceOf(field->value, before[kind].numbers, now[kind].numbers);
        hasChanged |= std::exchange(field->value, place) != place;
    }
    return hasChanged;
}

bool NumberedLists::ForgetGone(const Fields &fields) {
    bool hasChanged = false;
    for (BlockDataField *const field : fields)
        hasChanged |= std::exchange(field->value, std::max(field->value, -1)) < -1;
    return hasChanged;
}

}
