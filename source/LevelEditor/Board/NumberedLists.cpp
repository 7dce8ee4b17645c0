/*
 * Keeps blocks pointing at the same list entries when lists are edited, though blocks store only
 * places. Find gives each entry a lasting number, an index into known, by comparing the lists with
 * the last call. Renumber then takes the orders from before and after an edit and translates each
 * place to a number and on to its new place. This reaches boards, blocks inside other assets, the
 * parts of the same file and the states kept for undo. The numbers depend on the calls of Find
 * before, so both orders must come from the same object.
 */
#include "LevelEditor/Board/NumberedLists.h"

#include "Foundation/FieldType.h"
#include "LevelEditor/Board/BoardDrawing.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Inspectors/OpenInspectors.h"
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
    // The colon makes the text non-empty even for a sequence without name and directions, so no
    // sequence counts as an empty entry.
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

// The index into this table is also the index into Orders, whose size is fixed at 4. A new kind
// needs a larger array there.
constexpr struct {
    BlockDataField::Key key;
    bool (*read)(const DataAsset &asset, std::vector<Entry> &entries);
} kinds[]{{BlockDataField::Key::FactoryId, &Read<FactoriesConfigDefinition, &FactoriesConfigDefinition::factories>},
          {BlockDataField::Key::SequenceId,
           &Read<RotateBreakerConfigDefinition, &RotateBreakerConfigDefinition::sequenceList>},
          {BlockDataField::Key::GoalContainerId,
           &Read<GoalContainerConfigDefinition, &GoalContainerConfigDefinition::goalDetectors>},
          {BlockDataField::Key::AbstractsId, &Read<AbstractsConfig, &AbstractsConfig::abstractsBlockerDefinitions>}};

Ref<DataAsset> FindList(const NumberedLists::Definitions &definitions, size_t kind, std::vector<Entry> &entries) {
    // Of two of a kind the first one counts.
    const auto list = std::ranges::find_if(
        definitions, [&](const Ref<DataAsset> &each) { return each && kinds[kind].read(*each, entries); });
    return list != definitions.end() ? *list : nullptr;
}

bool IsOwn(const Ref<DataAsset> &list) { return list && AssetStore::Current().EditedWith(*list); }

}

NumberedLists::Orders NumberedLists::Find(const Definitions &definitions) {
    Orders orders;
    for (size_t i = 0; i < orders.size(); i++) {
        std::vector<Entry> entries;
        // The former numbers only help if the same asset is still the list. With another one,
        // entries are matched by content alone.
        if (const Ref<DataAsset> list = FindList(definitions, i, entries))
            orders[i] = {list, NumbersOf(entries, last[i].list == list ? last[i].numbers : std::vector<int32_t>())};
    }
    return last = orders;
}

NumberedLists::Keys NumberedLists::OwnKeys(const Definitions &definitions) {
    Keys keys;
    for (size_t i = 0; i < std::size(kinds); i++) {
        std::vector<Entry> entries;
        if (IsOwn(FindList(definitions, i, entries)))
            keys.push_back(kinds[i].key);
    }
    return keys;
}

// Gives each entry a number in three passes: unmoved entries first, then known ones from
// elsewhere, then edited or new ones. If sequences S and T have 0 and 1 and X is put in front, S
// and T miss in the first pass, find 0 and 1 in the second, and X gets 2, as 0 is taken: {2, 0,
// 1}. Numbers are not handed out twice within a list.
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
        // Empty entries are left out, as they would match the slots that ForgetGone has cleared.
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

void NumberedLists::ForgetGone() {
    for (int32_t number = 0; number < std::ssize(known); number++) {
        // The slot is emptied and not erased, because numbers are indices into known and later
        // ones would shift.
        if (std::ranges::none_of(last, [&](const Order &order) { return std::ranges::count(order.numbers, number); }))
            known[size_t(number)] = {};
    }
}

// --- Places ---

int32_t NumberedLists::PlaceOf(int32_t place, const std::vector<int32_t> &before,
                               const std::vector<int32_t> &now) const {
    constexpr int32_t firstGone = -2;
    // Number n that is gone is stored as place -2 - n, so number 1 becomes -3, and -2 - (-3) gives
    // 1 again. Place -1 is left free for no entry.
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

// Of a block that names no entry; none for a kind that refers to no such list.
static const BlockDataField *FindUsual(const BlockDefinition *kind, BlockDataField::Key key) {
    // The definition's own fields take precedence over those in the inspector's configuration. The
    // result is null without a definition, or if neither has the field.
    if (const BlockDataField *const field = kind ? FindDataField(kind->dataFields, key) : nullptr)
        return field;
    PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    const BlockDefInfo *const info = config && kind ? config->FindBlockDefInfo(kind) : nullptr;
    return info ? FindDataField(info->dataFields, key) : nullptr;
}

void NumberedLists::NameEntries(BlockData &block, const Keys &keys) {
    for (const BlockDataField::Key key : keys) {
        const BlockDataField *const usual = FindUsual(block.blockDefinition.Get(), key);
        // A block that already names an entry keeps it.
        if (usual && !HasDataField(block.dataFields, key))
            block.dataFields.push_back(*usual);
    }
}

template <typename Block>
bool NumberedLists::RenumberBlock(Block &block, const BlockDefinition *kind, const Orders &before,
                                  const Orders &now) const {
    bool hasChanged = false;
    for (size_t i = 0; i < std::size(kinds); i++) {
        // What many levels share isn't this one's to follow.
        if (now[i].list && before[i].list == now[i].list && !IsOwn(now[i].list))
            continue;
        bool isNamed = false;
        const auto renumber = [&](auto &fields) {
            if (BlockDataField *const field = FindDataField(fields, kinds[i].key)) {
                const int32_t place = PlaceOf(field->value, before[i].numbers, now[i].numbers);
                // The new place is stored in any case; the comparison only tells whether it
                // differs from the old one.
                hasChanged |= std::exchange(field->value, place) != place;
                isNamed = true;
            }
        };
        renumber(block.dataFields);
        for (auto &variant : block.variants)
            renumber(variant.dataFields);
        // A field in a variant also counts as naming an entry. If none does and the usual entry
        // has moved, say from place 0 to 1, the block gets a field of its own with 1; otherwise it
        // would silently mean another entry.
        const BlockDataField *const usual = isNamed ? nullptr : FindUsual(kind, kinds[i].key);
        const int32_t place = usual ? PlaceOf(usual->value, before[i].numbers, now[i].numbers) : 0;
        if (usual && place != usual->value) {
            block.dataFields.push_back({usual->key, place});
            hasChanged = true;
        }
    }
    return hasChanged;
}

bool NumberedLists::Renumber(BlockData &block, const Orders &before, const Orders &now) const {
    return RenumberBlock(block, block.blockDefinition.Get(), before, now);
}

bool NumberedLists::Renumber(BoardModel &board, const Orders &before, const Orders &now) const {
    bool hasChanged = false;
    board.ForEachBlock([&](BlockModel &block) {
        hasChanged |= RenumberBlock(block, board.GetBlockDefinition(block.name), before, now);
    });
    return hasChanged;
}

// --- What stands beside the board ---

using BlockAction = std::function<void(BlockData &block)>;

// Declared ahead because the two overloads call each other: places lead to records, and records to
// the places of their fields.
static void ForEachBlock(const Instance &record, const BlockAction &action);
// Not in what the place refers to.
static void ForEachBlock(const Place &place, const BlockAction &action) {
    // The walk ends at a block and does not look for more blocks inside it.
    if (place.type->Info() == typeid(BlockData))
        return action(*static_cast<BlockData *>(place.address));
    // A type that is no list has no count, which is taken as zero elements.
    const size_t count = place.type->Count(place.address).value_or(0);
    for (size_t i = 0; i < count; i++)
        ForEachBlock(place.type->ElementAt(place.address, i), action);
    // Objects are left out, so that the walk stays with the values the asset holds itself.
    if (const Instance record = place.Object(); record && !record.Class().DerivesFrom(Type::Of<Object>()))
        ForEachBlock(record, action);
}
static void ForEachBlock(const Instance &record, const BlockAction &action) {
    record.Class().ForEachField([&](const Field &field) { ForEachBlock(record.At(field), action); });
}

bool NumberedLists::Renumber(DataAsset &asset, const Orders &before, const Orders &now) const {
    if (auto *const board = dynamic_cast<BoardStateDefinition *>(&asset)) {
        if (!board->boardDefinition)
            return false;
        // A board's blocks are renumbered in a live model, which is drawn back into the asset only
        // if something changed.
        BoardDrawing drawing(*board);
        const auto live = drawing.CreateBoardModel();
        if (!Renumber(*live, before, now))
            return false;
        board->boardModel = drawing.Draw(*live);
        return true;
    }
    bool hasChanged = false;
    // Starts with the overload for records, which doesn't test for Object, so the asset itself is
    // entered.
    ForEachBlock(Instance::Of(asset), [&](BlockData &block) { hasChanged |= Renumber(block, before, now); });
    return hasChanged;
}

NumberedLists::Definitions NumberedLists::PartsBeside(const DataAsset &edited) {
    Definitions parts;
    for (const auto &[key, part] : AssetStore::Current().PartsBeside(edited)) {
        if (part != &edited)
            parts.push_back(part);
    }
    return parts;
}

bool NumberedLists::RenumberBeside(const DataAsset &edited, const Orders &before, const Orders &now) const {
    bool hasChanged = false;
    for (const Ref<DataAsset> &part : PartsBeside(edited))
        hasChanged |= Renumber(*part, before, now);
    const EditedFile *const file = AssetStore::Current().EditedWith(edited);
    for (const auto &inspector :
         file ? OpenInspectors::Editing(*file) : std::vector<Ref<AbstractInspectorController>>()) {
        // Tells only whether this inspector's states have changed and so need a refresh. The
        // method's result covers the parts alone.
        bool hasOthers = false;
        for (const AbstractInspectorController::Snapshot &former : inspector->States()) {
            auto *const asset = dynamic_cast<DataAsset *>(former.get());
            // Board states are passed over here. Since |= doesn't stop at the first hit, the
            // remaining states are renumbered too.
            hasOthers |= asset && !dynamic_cast<BoardStateDefinition *>(asset) && Renumber(*asset, before, now);
        }
        if (hasOthers)
            inspector->Refresh();
    }
    return hasChanged;
}

}
