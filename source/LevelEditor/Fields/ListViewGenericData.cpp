/*
 * Shows generic data fields as rows of a label and an editor that suits the field's type. SetData
 * settles the row's height, chooses an editor template by type and options, and initializes an
 * instance of it with the field. Each row keeps its instances for reuse by later fields. Changes
 * travel from the editor through the row's OnDataChanged to the list's DataChanged. Types that
 * aren't built in get their editors from the current configuration.
 */
#include "LevelEditor/Fields/ListViewGenericData.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/UI/Desktop/DesktopTooltip.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Configuration/IPexlarConfig.h"

namespace LevelEditor {

using Norvex::AbstractGenericDataField;
using Norvex::GenericAbstractDataEditor;
using Norvex::GenericDataField;
using TextList = std::vector<std::string>;

static constexpr int32_t severalLines = 44;

// Without a current configuration there are no custom editors.
static const CustomGenericDataEditorInfo *CustomEditorFor(const std::type_info &type) {
    const IPexlarConfig *const config = IPexlarConfig::Current();
    return config ? config->FindDataEditor(Type::Of(type).Name()) : nullptr;
}

static bool IsBuiltIn(const std::type_info &type) {
    // ChooseEditor handles numbers, texts and toggles first and gives whatever else is listed here
    // to DataVector. A type added here needs its own branch there unless it is a vector.
    static const std::type_info *const simple[]{&typeid(int32_t), &typeid(uint32_t),   &typeid(std::string),
                                                &typeid(bool),    &typeid(Vector2Int), &typeid(Vector3Int),
                                                &typeid(Vector2), &typeid(Vector3),    &typeid(Vector4)};
    return std::ranges::any_of(simple, [&](const std::type_info *each) { return *each == type; });
}

// Returns the height of the field's row. Editors of lists are high, and so are custom editors without a height of their
// own.
static int32_t HeightFor(const AbstractGenericDataField &field) {
    const std::type_info &type = field.DataType();
    const int32_t wanted = field.Options.PreferredHeight;
    if (IsBuiltIn(type))
        return wanted;
    // Lists of texts have their own editors, so the configuration isn't asked about them.
    const auto *const custom = type == typeid(TextList) ? nullptr : CustomEditorFor(type);
    if (custom && custom->preferredHeight >= 1)
        return custom->preferredHeight;
    const bool hasEditor = custom || type == typeid(TextList);
    // Only a negative height counts as not set. A height of 0 stays, and HeightOf then uses the
    // usual one.
    return hasEditor && wanted < 0 ? AbstractGenericDataField::DEFAULT_ENUM_EDITOR_HEIGHT : wanted;
}

GenericAbstractDataEditor *ListViewGenericDataComponent::ChooseEditor(const Field &field) const {
    const std::type_info &type = field->DataType();
    if (type == typeid(int32_t) || type == typeid(uint32_t))
        return (field->Options.HasRangeData() ? DataSlider : DataValueText).Get();
    if (const auto *const text = dynamic_cast<const GenericDataField<std::string> *>(field.get())) {
        const bool hasLines = DataValueLines && field->Options.PreferredHeight >= severalLines;
        return (text->DataSource ? DataFieldEnumCombo : hasLines ? DataValueLines : DataValueText).Get();
    }
    if (type == typeid(bool))
        return DataValueBool.Get();
    if (IsBuiltIn(type))
        return DataVector.Get();
    if (type == typeid(TextList))
        return (field->Options.StringListEditComboMode ? DataEnumList : DataInputFieldList).Get();
    const auto *const custom = CustomEditorFor(type);
    return custom ? custom->editorTemplate.Get() : nullptr;
}

// Returns an active editor for the field, or null if no template fits. It needs the member editor
// to still be the former one, which it hides if it is kept for reuse and destroys otherwise.
GenericAbstractDataEditor *ListViewGenericDataComponent::TakeEditor(const Field &field) {
    GenericAbstractDataEditor *const model = ChooseEditor(field);
    // An editor that the field's options adjust isn't kept for reuse.
    const bool isKept = !field->Options.InitializeEditorCallback;
    // kept pairs a template with its one instance in this row, so fields of the same kind share an
    // editor.
    const auto known = std::ranges::find(kept, model, [](const auto &entry) { return entry.first.Get(); });
    GenericAbstractDataEditor *next = model && isKept && known != kept.end() ? known->second.Get() : nullptr;
    if (editor && editor != next) {
        const bool staysHere = std::ranges::any_of(kept, [&](const auto &entry) { return entry.second == editor; });
        editor->Host()->SetActive(false);
        if (!staysHere)
            Destroy(editor->Host());
    }
    if (!model) {
        Norvex::Services::GetLogger<ListViewGenericDataComponent>().Error("Invalid data editor prefab");
        return nullptr;
    }
    if (!next) {
        next = Instantiate(model, EditorContainer.Get());
        if (isKept)
            kept.emplace_back(model, next);
    }
    if (!next->Host()->IsActiveSelf())
        next->Host()->SetActive(true);
    return next;
}

void ListViewGenericDataComponent::SetData(const Field &newItem) {
    Host()->SetName(newItem->Label());
    LabelField->SetText(newItem->Label());
    // Stored before TakeEditor runs, because ChooseEditor reads this height to decide on the
    // editor for several lines. Working it out again from the stored result gives the same height.
    newItem->Options.PreferredHeight = HeightFor(*newItem);
    // In a high row the label stands beside the first line.
    const float usualHeight = Norvex::DesktopStyle::Current().sizes.control + 4;
    // With a usual height of 30, a row of 66 raises the label's lower edge by 36. A height of -1
    // gives 0.
    const float below = std::max(0.0f, float(newItem->Options.PreferredHeight) - usualHeight);
    RectTransform &place = *LabelField->GetRectTransform();
    if (place.OffsetMin().y != below)
        place.SetOffsetMin({place.OffsetMin().x, below});
    // Assigned only now, as TakeEditor has to see the former editor. If it returns null, the row
    // shows just its label.
    editor = TakeEditor(newItem);
    if (editor)
        editor->Initialize(newItem, Action(this, [this] { OnDataChanged.Raise(); }));
    if (auto *const tooltip = LabelField->GetComponent<Norvex::DesktopTooltip>())
        tooltip->SetText(newItem->Options.ToolTip);
}

std::vector<RectTransform *> ListViewGenericDataComponent::ObjectsToResize() const {
    return {LabelField->GetRectTransform(), EditorContainer.Get()};
}

void ListViewGenericDataComponent::Describe(TypeDescription<ListViewGenericDataComponent> type) {
    using Self = ListViewGenericDataComponent;
    type.Base<Norvex::DesktopRow>()
        .Fields<&Self::LabelField, &Self::EditorContainer, &Self::DataFieldEnumCombo, &Self::DataValueText,
                &Self::DataValueLines, &Self::DataValueBool, &Self::DataSlider, &Self::DataVector, &Self::DataEnumList,
                &Self::DataInputFieldList>();
}
DESCRIBED_TYPE(ListViewGenericDataComponent, "LevelEditor.ListViewGenericDataComponent")

// --- The list ---

void ListViewGenericData::AddCallback(ListViewGenericDataComponent &row) {
    row.OnDataChanged.Add(Delegate(this, &ListViewGenericData::DataChanged));
}
// Must name the same object and method as AddCallback, or the row would go on reporting to this
// list.
void ListViewGenericData::RemoveCallback(ListViewGenericDataComponent &row) {
    row.OnDataChanged.Remove(Delegate(this, &ListViewGenericData::DataChanged));
}

float ListViewGenericData::HeightOf(const Field &item) const {
    // Worked out afresh, since an item may not have been through SetData yet.
    const int32_t preferred = HeightFor(*item);
    return preferred >= 1 ? float(preferred) : UsualHeight();
}

void ListViewGenericData::Describe(TypeDescription<ListViewGenericData> type) { type.Base<Norvex::DesktopList>(); }
DESCRIBED_TYPE(ListViewGenericData, "LevelEditor.ListViewGenericData")

}
