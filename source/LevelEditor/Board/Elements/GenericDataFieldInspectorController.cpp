/*
 * Shows the data fields of the selected block as an editable list and writes changes back.
 * Initialize turns each stored field, and each further field that the block's info allows, into a
 * list entry and remembers its text in DataTag. When the list reports a change, OnListDataChanged
 * finds the entry's key by its label, compares the text with DataTag and stores the new value.
 * Sequences, factories, abstracts and goal containers are shown by name but stored as a place in a
 * config, so the configs found while building the list are kept for ValueOf to translate names
 * back.
 */
#include "LevelEditor/Board/Elements/GenericDataFieldInspectorController.h"

#include "Foundation/Format.h"
#include "LevelEditor/Board/BlockDetectorLists.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/Elements/FieldsOfElement.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Workbench/SharedValues.h"
#include "MatchGame/Mechanics/Movers/BlockSwapper.h"

#include <algorithm>
#include <charconv>

namespace LevelEditor {

using FieldInspector = GenericDataFieldInspectorController;
using Key = FieldInspector::Key;
using SubType = MatchGame::BlockSwapper::SwapperSubType;
using TextData = Norvex::GenericDataField<std::string>;

namespace {

constexpr std::string_view tooltipSection = "BlockDataField";
constexpr std::string_view unnamedSequence = "sequence_";
constexpr std::string_view unnamedDetector = "BlockDetector";

// Read in both directions: LabelOf shows Origin as "EndPoint", and KeyOf turns "EndPoint" back
// into Origin. A label used here must be unique, because the label is all that ties a list entry
// to its key.
constexpr std::pair<Key, std::string_view> labelOverrides[] = {{Key::Origin, "EndPoint"}};

std::string LabelOf(Key key) {
    for (const auto &[known, label] : labelOverrides) {
        if (known == key)
            return std::string(label);
    }
    return NameOf(key);
}
std::optional<Key> KeyOf(std::string_view label) {
    for (const auto &[known, shown] : labelOverrides) {
        if (shown == label)
            return known;
    }
    // Gives an empty result for a label that names no key, and OnListDataChanged then skips the
    // entry.
    return ParseEnum<Key>(label);
}

void Notify(std::string_view message) { PexlarConfig::Instance()->ShowNotifyAutohide(message); }

// Returns the number after the prefix, such as 3 for "sequence_3".
std::optional<int32_t> NumberBehind(std::string_view prefix, std::string_view text) {
    if (!text.starts_with(prefix))
        return {};
    const std::string_view digits = text.substr(prefix.size());
    int32_t number = -1;
    const auto [end, problem] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // The whole rest must be a number that isn't negative. "sequence_3x", "sequence_",
    // "sequence_-1" and a number too large for int32_t all give an empty result.
    return problem == std::errc() && end == digits.data() + digits.size() && number >= 0 ? std::optional(number)
                                                                                         : std::nullopt;
}

// Returns the place of the first entry with this name, or -1 if there is none. With duplicate
// names, the later ones can't be reached.
template <typename List, typename NameOf>
int32_t PlaceOf(const List &list, std::string_view name, NameOf &&nameOf) {
    const auto found = std::ranges::find(list, name, nameOf);
    return found == list.end() ? -1 : int32_t(found - list.begin());
}
// Config lists may hold null entries, which count as having an empty name.
constexpr auto nameOfAsset = [](const auto &asset) { return asset ? asset->Name() : std::string(); };

}

void FieldInspector::OnCreated() {
    genericBlockDataListView->OnDataChanged.Add(Delegate(this, &FieldInspector::OnListDataChanged));
}
void FieldInspector::OnDestroyed() {
    // The list may already be gone when the inspector is destroyed.
    if (genericBlockDataListView)
        genericBlockDataListView->OnDataChanged.Remove(Delegate(this, &FieldInspector::OnListDataChanged));
}

// An override, if set, supplies the fields in place of the selected block. It may return null, so
// callers check the result or run only once a field exists.
FieldInspector::DataFields *FieldInspector::DataFieldsToUse() const {
    return DataFieldsOverride ? DataFieldsOverride() : &assetToEdit->selectedBlockData->dataFields;
}

const BlockDefInfo *FieldInspector::Info() const {
    return editorConfig->FindBlockDefInfo(assetToEdit->selectedBlockData->blockDefinition.Get());
}

void FieldInspector::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                                AbstractInspectorController *parentInspector) {
    AbstractBoardElementInspectorController::Initialize(cell, config, container, parentInspector);
    Fields fields;
    const DataFields *const present = DataFieldsToUse();
    // Without stored fields the loop runs over an empty list, since the override may have returned
    // null.
    for (const DataField &field : present ? *present : DataFields())
        CreateDataField(field, fields, parentInspector);
    // Fields allowed by the block's info are offered only without an override. In that case
    // present points into the selected block and can't be null, which the loop below relies on.
    const BlockDefInfo *const info = DataFieldsOverride ? nullptr : Info();
    for (const DataField &field : info ? info->dataFields : DataFields()) {
        // A stored field takes precedence over the info's default. If SequenceId is stored and the
        // info lists SequenceId and NoShuffle, only NoShuffle is added here. Such a default is
        // merely shown, and gets stored once the user changes it.
        if (!MatchGame::HasDataField(*present, field.key))
            CreateDataField(field, fields, parentInspector);
    }
    // Remembers the shown text of each field. A field that still has this text later changes nothing.
    for (const ListViewGenericData::Field &field : fields)
        field->DataTag = field->ToString();
    // The list is also shown if this kind of block can have fields, but there are no choices for them yet.
    genericBlockDataListView->Host()->SetActive(!fields.empty() || (info && !info->dataFields.empty()));
    // The fields are moved away here, so the check for an empty list has to come before. DataTag
    // must be set by now too, because OnListDataChanged casts it to a string and would throw on an
    // empty one.
    ShowFieldsOfElement(*genericBlockDataListView, std::move(fields));
    SetDirectEdit();
}

// --- The fields ---

template <typename T>
Ref<T> FieldInspector::FindConfig(std::string_view severalMessage) const {
    // Looks up the configs that belong to the board's asset. Null means that there is none; with
    // several, the user is told and the first is used.
    const DataAsset *const asset = assetToEdit->hostsideAsset.Get();
    const std::vector<Ref<T>> known =
        BoardEditingUtil::GetConfigs<T>(asset, BoardEditingUtil::GetBoardPrefix(asset), Info());
    if (known.size() > 1)
        Notify(severalMessage);
    return known.empty() ? nullptr : known.front();
}

void FieldInspector::ShowNotification(std::string_view message, Key key) {
    // The insert succeeds only the first time, so each key gives at most one message while it
    // remains in the set.
    if (suppressNotifications.insert(key).second)
        Notify(message);
}

void FieldInspector::ShowMissing(const DataField &field, std::string_view config, std::string_view name) {
    // Tells a stored reference that has lost its config from a field that was never set. A stored
    // FactoryId of 2 gives "No Factories Config defined", and an unset one gives "Create Factories
    // Config to set FactoryID".
    const bool isSet = field.value >= 0 && MatchGame::HasDataField(*DataFieldsToUse(), field.key);
    ShowNotification(isSet ? Format("No {0} defined", config) : Format("Create {0} to set {1}", config, name),
                     field.key);
}

void FieldInspector::CreateDataField(const DataField &field, Fields &fields,
                                     AbstractInspectorController *parentInspector) {
    const DataAsset *const asset = assetToEdit->hostsideAsset.Get();
    const BoardEditingUtil::ChooserOptions chooser{.label = LabelOf(field.key),
                                                   .tooltipSection = std::string(tooltipSection),
                                                   .dialogParent = GetTransform(),
                                                   .parentInspector = parentInspector,
                                                   .prefix = BoardEditingUtil::GetBoardPrefix(asset),
                                                   .element = Info()};
    // Some cases add no entry when their config is missing. The old size shows at the end whether
    // there is a new entry to take the tooltip.
    const size_t before = fields.size();
    const std::string &label = chooser.label;
    switch (field.key) {
    case Key::SequenceId:
        AddSequences(field, label, fields);
        break;
    case Key::FactoryId:
        // The returned config is kept so that ValueOf can look up the chosen name in the same
        // list.
        factoriesConfig = BoardEditingUtil::AddSpawnerGenericDataField<Ref<MatchGame::FactoriesConfigDefinition>>(
            asset, fields, std::to_string(field.value), chooser);
        if (!factoriesConfig)
            ShowMissing(field, "Factories Config", "FactoryID");
        break;
    case Key::AbstractsId:
        abstractsConfig = BoardEditingUtil::AddAbstractsBlockerGenericDataField(asset, fields, field.value, chooser);
        if (!abstractsConfig)
            ShowMissing(field, "Abstracts Config", "AbstractsID");
        break;
    case Key::GoalContainerId:
        AddGoalContainers(field, label, fields);
        break;
    case Key::NoShuffle:
    case Key::RandomSubvariant:
        fields.push_back(std::make_shared<Norvex::GenericDataField<bool>>(field.value != 0, label));
        break;
    case Key::SubType:
        // Shown by the name of the enum value, which ValueOf parses back into its number.
        fields.push_back(
            std::make_shared<TextData>(NameOf(SubType(field.value)), label, &EnumType::Of<SubType>(), nullptr));
        break;
    default:
        fields.push_back(std::make_shared<Norvex::GenericDataField<int32_t>>(field.value, label));
    }
    const MatchGame::BlockDefinition *const block = assetToEdit->selectedBlockData->blockDefinition.Get();
    const std::string key = NameOf(field.key);
    // A tooltip for this key and block, with the two names joined by "_", comes before the general
    // one for the key. The lookup uses the key's name and not the label, so a relabeled field is
    // still found under its key.
    std::optional<std::string> tooltip =
        editorConfig->GetTooltip(tooltipSection, key + "_" + (block ? block->Name() : ""));
    if (!tooltip)
        tooltip = editorConfig->GetTooltip(tooltipSection, key);
    // Without the size check the text would land on the entry of another key, or back() would be
    // called on an empty list.
    if (tooltip && fields.size() > before)
        fields.back()->Options.ToolTip = *tooltip;
}

void FieldInspector::AddSequences(const DataField &field, const std::string &label, Fields &fields) {
    rotateBreakerConfig =
        FindConfig<MatchGame::RotateBreakerConfigDefinition>("More than 1 Rotate Breaker Config defined; using first");
    if (!rotateBreakerConfig)
        return ShowMissing(field, "Rotate Breaker Config", "SequenceID");
    // The first choice stands for no selection. It stays shown if the stored value fits no listed
    // sequence, such as -1.
    std::vector<std::string> names{std::string(PexlarUtils::NULL_COMBO_SELECTION)};
    std::string shown = names.front();
    for (int32_t place = 0; place < std::ssize(rotateBreakerConfig->sequenceList); place++) {
        const auto &sequence = rotateBreakerConfig->sequenceList[size_t(place)];
        // Entries with neither name nor steps aren't offered but still count as places. For "A",
        // an empty entry and an unnamed one with steps, the choices are "A" and "sequence_2", and
        // a stored 2 shows the latter.
        if (sequence.name.empty() && sequence.sequence.empty())
            continue;
        names.push_back(sequence.name.empty() ? std::string(unnamedSequence) + std::to_string(place) : sequence.name);
        if (place == field.value)
            shown = names.back();
    }
    fields.push_back(std::make_shared<TextData>(shown, label, names));
}

void FieldInspector::AddGoalContainers(const DataField &field, const std::string &label, Fields &fields) {
    goalContainerConfig =
        FindConfig<MatchGame::GoalContainerConfigDefinition>("More than 1 Goal Container Config defined; using first");
    // Here the field is left out without a message, unlike a missing sequence config.
    if (!goalContainerConfig)
        return;
    using Item = Norvex::IconListItem;
    std::vector<std::shared_ptr<Item>> items{std::make_shared<Item>(std::string(PexlarUtils::NULL_COMBO_SELECTION))};
    // Loads the icons of all possible goals, unless this has been done before.
    BlockDetectorLists::Get(false);
    std::string shown = items.front()->name;
    for (int32_t place = 0; place < std::ssize(goalContainerConfig->goalDetectors); place++) {
        const Ref<MatchGame::BlockDetector> &detector = goalContainerConfig->goalDetectors[size_t(place)];
        // Null detectors are skipped without shifting the places, so an unnamed detector at place
        // 4 is listed as "BlockDetector4".
        if (!detector)
            continue;
        const std::string &name = detector->Name();
        items.push_back(
            std::make_shared<Item>(name.empty() ? std::string(unnamedDetector) + std::to_string(place) : name,
                                   BlockDetectorLists::IconOf(*detector)));
        if (place == field.value)
            shown = items.back()->name;
    }
    fields.push_back(
        std::make_shared<TextData>(shown, label, nullptr, std::make_shared<Norvex::IconList>(std::move(items))));
}

// --- What the user has changed ---

std::optional<int32_t> FieldInspector::ValueOf(Key key, const std::string &text) const {
    const auto undefined = [&](std::string_view what) -> std::optional<int32_t> {
        Notify(Format("Undefined {0}: {1}", what, text));
        return {};
    };
    // A name that isn't in the list gives -1 here and in the next case, which is stored as a value
    // and not reported.
    if (key == Key::FactoryId && factoriesConfig)
        return PlaceOf(factoriesConfig->factories, text, nameOfAsset);
    if (key == Key::AbstractsId && abstractsConfig)
        return PlaceOf(abstractsConfig->abstractsBlockerDefinitions, text, nameOfAsset);
    if (key == Key::SequenceId && rotateBreakerConfig) {
        const int32_t place =
            PlaceOf(rotateBreakerConfig->sequenceList, text, &MatchGame::RotateBreakerConfigDefinition::Sequence::name);
        // A real name comes before a generated one: a sequence named "sequence_5" at place 2 gives
        // 2. Only if no name fits is the number read from the text.
        const std::optional<int32_t> number = place >= 0 ? place : NumberBehind(unnamedSequence, text);
        return number ? number : undefined("sequence");
    }
    if (key == Key::GoalContainerId && goalContainerConfig) {
        const int32_t place = PlaceOf(goalContainerConfig->goalDetectors, text, nameOfAsset);
        const std::optional<int32_t> number = place >= 0 ? place : NumberBehind(unnamedDetector, text);
        return number ? number : undefined("block detector");
    }
    if (const auto subType = key == Key::SubType ? ParseEnum<SubType>(text) : std::nullopt)
        return int32_t(*subType);
    return {};
}

void FieldInspector::OnListDataChanged() {
    // Goes through the whole list on each change, since the event doesn't say which entry was
    // edited, and uses the remembered texts to find it.
    DataFields *const fields = DataFieldsToUse();
    for (const ListViewGenericData::Field &shown : *genericBlockDataListView->DataSource()) {
        const std::optional<Key> key = KeyOf(shown->Label());
        std::string now = shown->ToString();
        if (!fields || !key || now == std::any_cast<std::string>(shown->DataTag))
            continue;
        std::optional<int32_t> value;
        // The entry's type decides how it is read: text goes through ValueOf, a flag becomes 1 or
        // 0, and a number is taken as it is.
        if (const auto *const text = dynamic_cast<const TextData *>(shown.get()))
            value = ValueOf(*key, text->Value);
        else if (const auto *const flag = dynamic_cast<const Norvex::GenericDataField<bool> *>(shown.get()))
            value = flag->Value;
        else if (const auto *const number = dynamic_cast<const Norvex::GenericDataField<int32_t> *>(shown.get()))
            value = number->Value;
        // Updated even if the text had no valid value, so that an undefined name is reported once
        // and not again with each later change in the list.
        shown->DataTag = std::move(now);
        if (value)
            MatchGame::AddDataField(*fields, *key, *value);
    }
    // Sent even if no field was stored.
    InvokeUpdate();
}

void FieldInspector::Describe(TypeDescription<FieldInspector> type) {
    type.Base<AbstractBoardElementInspectorController>().Fields<&FieldInspector::genericBlockDataListView>();
}
DESCRIBED_TYPE(GenericDataFieldInspectorController, "LevelEditor.GenericDataFieldInspectorController")

}
