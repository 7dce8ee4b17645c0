/*
 * Binds the controls of single-value editors to typed fields. Initialize hands the field to the
 * base class, sets up the control and shows the value, using the calls that don't notify where
 * there are some, so that showing a value isn't taken for an edit. When the user changes a
 * control, its handler casts dataField to the types it knows, writes the value and reports it
 * through InvokeDataChangeEvent. The EditedType functions wrap a value in memory in a field that
 * one of these editors understands, and convert or limit what is written back. The Describe
 * methods attach them to their editors.
 */
#include "LevelEditor/Fields/GenericDataEditors.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Engine/UI/Desktop/DesktopSlider.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Foundation/Time.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Fields/TextChoices.h"

namespace LevelEditor {

using Hostside::Input;

// --- Enumeration choices ---

void GenericDataEnumCombo::OnCreated() {
    // Subscribed here and not in Initialize, because a row reuses its editors and calls Initialize
    // again for each field. Subscribing there would handle one choice several times.
    dataEnumComboIcons->OnSelect.Add(Delegate(this, &GenericDataEnumCombo::ChangeEnumValue));
}

void GenericDataEnumCombo::Initialize(const GenericField &newField, Action changedEvent) {
    GenericAbstractDataEditor::Initialize(newField, std::move(changedEvent));
    Norvex::ComboBox &combo = *dataEnumComboIcons;
    combo.SetInteractable(newField->Options.Editable);
    const auto *const text = As<std::string>(newField);
    // Without choices, or if the field holds no text, the combo loses the choices of the field it
    // showed before.
    if (!text || !text->DataSource)
        return combo.SetDataSource(nullptr);
    if (combo.DataSource() != text->DataSource)
        combo.SetDataSource(text->DataSource);
    // FindItem gives a negative result for a text that isn't among the choices. Such a text is
    // shown without being selected, so the field keeps its value.
    const int known = combo.FindItem(text->Value);
    if (known < 0)
        combo.ShowOther(text->Value);
    else
        combo.SetSelectedIndexWithoutNotify(known);
}

// The field stores the item's name and not its index, so the order of the choices doesn't matter
// to the value. Choosing the current item again reports nothing.
void GenericDataEnumCombo::ChangeEnumValue(int, const std::shared_ptr<Norvex::IconListItem> &value) {
    auto *const text = As<std::string>(dataField);
    if (!text || text->Value == value->name)
        return;
    text->Value = value->name;
    InvokeDataChangeEvent();
}

// OnCreated doesn't connect this method; Describe lists it among the type's methods instead. It
// passes the current text to the field's own callback, if there is one.
void GenericDataEnumCombo::OnOptionsButtonClick() {
    const auto *const text = As<std::string>(dataField);
    if (text && text->Options.OnComboOptionClick)
        text->Options.OnComboOptionClick(text->Value);
}

void GenericDataEnumCombo::Describe(TypeDescription<GenericDataEnumCombo> type) {
    type.Base<GenericAbstractDataEditor>()
        .Fields<&GenericDataEnumCombo::dataEnumComboIcons>()
        .Methods<&GenericDataEnumCombo::OnOptionsButtonClick>();
}
DESCRIBED_TYPE(GenericDataEnumCombo, "LevelEditor.GenericDataEnumCombo")

// --- Sliders ---

void GenericDataSlider::OnCreated() {
    dataSlider->ValueChanged.Add(Delegate(this, &GenericDataSlider::OnValueChanged));
}

void GenericDataSlider::Initialize(const GenericField &newField, Action changedEvent) {
    GenericAbstractDataEditor::Initialize(newField, std::move(changedEvent));
    Norvex::DesktopSlider &slider = *dataSlider;
    // Refers into the field itself, which newField keeps alive while dataField is empty below.
    const Norvex::GenericDataFieldOptions &options = newField->Options;
    slider.SetFullRange(options.FullRangeSlider);
    slider.SetInteractable(options.Editable);
    // Without a field, OnValueChanged ignores the changes that setting up the slider causes.
    dataField = nullptr;
    // Runs exactly once: before the value is set for an ordinary slider, and after it for one with
    // a full range.
    const auto setLimits = [&] { slider.SetLimits(options.RangeInt.x, options.RangeInt.y); };
    if (!options.FullRangeSlider)
        setLimits();
    if (const auto *const number = As<int32_t>(newField))
        slider.SetValueWithoutNotify(float(number->Value));
    else if (const auto *const natural = As<uint32_t>(newField))
        slider.SetValueWithoutNotify(float(natural->Value));
    if (options.FullRangeSlider)
        setLimits();
    // Only from here on do changes of the slider reach the field.
    dataField = newField;
}

// Reads the whole number from the slider instead of using the float. An int64_t holds all values
// of int32_t and uint32_t, so both comparisons are exact, and an unchanged number raises no event.
void GenericDataSlider::OnValueChanged(float) {
    const int64_t value = dataSlider->Number();
    if (auto *const number = As<int32_t>(dataField); number && number->Value != value)
        number->Value = int32_t(value);
    else if (auto *const natural = As<uint32_t>(dataField); natural && int64_t(natural->Value) != value)
        natural->Value = uint32_t(value);
    else
        return;
    InvokeDataChangeEvent();
}

void GenericDataSlider::Describe(TypeDescription<GenericDataSlider> type) {
    type.Base<GenericAbstractDataEditor>().Fields<&GenericDataSlider::dataSlider>();
}
DESCRIBED_TYPE(GenericDataSlider, "LevelEditor.GenericDataSlider")

// --- Texts and numbers ---

void FitHeight(AbstractGenericDataField &text, ptrdiff_t least) {
    // A text has one line more than it has line breaks. Three lines give 3 * 18 + 12 = 66, and 16
    // or more give 300. A single line gives -1, for which the list uses its usual height. least
    // must not exceed 16, as std::clamp needs its bounds in order.
    const ptrdiff_t lines = std::clamp<ptrdiff_t>(std::ranges::count(text.ToString(), '\n') + 1, least, 16);
    text.Options.PreferredHeight = lines > 1 ? int32_t(lines * 18 + 12) : -1;
}

// Edits a std::string in place. The lambdas hold a reference to it, so the string must outlive the
// field's use. The same goes for the other bindings below.
static EditedType EditedText() {
    return {&typeid(std::string), [](void *value, const FieldHints &hints, const GenericField &former) {
                std::string &own = *static_cast<std::string *>(value);
                const BoundField bound = BindField<std::string>(
                    former, [&own] { return own; }, [&own](const std::string &text) { own = text; },
                    hints.choices ? Norvex::ChoicesOf(hints.choices->names()) : nullptr);
                // Counts the lines of the field's own text, so the field has to be bound first.
                FitHeight(*bound.field, hints.lines);
                return bound;
            }};
}

// An editor that keeps numbers within the limits of the field.
template <typename T, typename Shown = T>
static EditedType EditedNumber() {
    // For a slider the mark itself must be bounded on both sides. The short range of a type isn't
    // enough, such as that of int8_t, whose ends are only 255 apart.
    return {&typeid(T), [](void *value, const FieldHints &hints, const GenericField &former) {
                // The limits are the narrower of the mark and the type's own range: an int8_t
                // marked 0 to 200 gets 0 to 127. A double holds whole numbers of up to 32 bits
                // exactly, so nothing is lost in comparing.
                const double least = std::max(hints.mark.MinValue, double(std::numeric_limits<T>::lowest()));
                const double most = std::min(hints.mark.MaxValue, double(std::numeric_limits<T>::max()));
                T &own = *static_cast<T *>(value);
                const BoundField bound = BindField<Shown>(
                    former, [&own] { return Shown(own); },
                    [&own, least, most](Shown typed) {
                        // Limited before the cast, since Shown can be wider than T: 300 typed for
                        // a uint8_t becomes 255, where a bare cast would give 44.
                        own = double(typed) < least ? T(least) : double(typed) > most ? T(most) : T(typed);
                    });
                // A short range gets a slider.
                if (std::integral<T> && hints.mark.MinValue > -1e6 && hints.mark.MaxValue < 1e6 && most - least <= 1000)
                    bound.field->Options.RangeInt = {int(least), int(most)};
                return bound;
            }};
}

// The year 2000 in UTC. Smaller numbers aren't accepted as times.
constexpr int64_t FIRST_DATED_TIME = 946'684'800'000;
// Writes a date only if its format loses nothing. 946684860000 is a whole minute and gets the
// short format, 946684801000 needs the seconds, and 946684800500 has milliseconds and stays a
// plain number, as does anything before FIRST_DATED_TIME.
static std::string DatedText(int64_t time) {
    return time < FIRST_DATED_TIME || time % 1000 != 0
               ? ToText(time)
               : ToText(DateTime::FromUnixMilliseconds(time),
                        time % 60'000 == 0 ? "yyyy-MM-dd HH:mm" : "yyyy-MM-dd HH:mm:ss");
}
// Takes one of the date formats, or else a plain number of milliseconds. 0 and -1 pass although
// they lie before FIRST_DATED_TIME. Any other earlier time gives nullopt, and so does a text that
// is neither date nor number.
static std::optional<int64_t> TimeFrom(const std::string &text) {
    const std::optional<DateTime> date =
        DateTime::TryParse(text, {"yyyy-MM-dd", "yyyy-MM-dd HH:mm", "yyyy-MM-dd HH:mm:ss"});
    const std::optional<int64_t> time = date ? date->UnixMilliseconds() : TryParse<int64_t>(text);
    return time == 0 || time == -1 || time >= FIRST_DATED_TIME ? time : std::nullopt;
}
static BoundField BindDated(int64_t &own, const GenericField &former) {
    BoundField bound = BindField<std::string>(former, [&own] { return DatedText(own); }, [](const std::string &) {});
    // Does the work of the setter, which is left empty above. std::exchange stores the new time
    // and returns the old one; a refused text stores the old time again. The field's text is then
    // rewritten from the time, and the result tells whether the time really changed.
    bound.write = [&own, field = As<std::string>(bound.field)] {
        const int64_t before = std::exchange(own, TimeFrom(field->Value).value_or(own));
        field->Value = DatedText(own);
        return own != before;
    };
    return bound;
}

template <typename T>
static EditedType EditedLongNumber() {
    // The number passes through a text field, since the number fields that the text input knows
    // hold only 32 bits.
    return {&typeid(T), [](void *value, const FieldHints &hints, const GenericField &former) {
                T &own = *static_cast<T *>(value);
                // BindDated takes only an int64_t, so for uint64_t this branch must not even be
                // compiled.
                if constexpr (std::same_as<T, int64_t>)
                    if (hints.isDated)
                        return BindDated(own, former);
                // A text that TryParse refuses leaves the number as it was.
                const BoundField bound = BindField<std::string>(
                    former, [&own] { return ToText(own); },
                    [&own](const std::string &text) { own = TryParse<T>(text).value_or(own); });
                bound.field->Options.ContentType = TextFieldContent::Integer;
                return bound;
            }};
}

void GenericDataTextInput::OnCreated() {
    dataTextInput->EditEnded.Add(Delegate(this, &GenericDataTextInput::OnEndEdit));
}

void GenericDataTextInput::Initialize(const GenericField &newField, Action changedEvent) {
    GenericAbstractDataEditor::Initialize(newField, std::move(changedEvent));
    dataTextInput->SetInteractable(newField->Options.Editable);
    ShowValue();
}

void GenericDataTextInput::ShowValue() {
    const auto *const text = As<std::string>(dataField);
    // Turned on before the text is set, so that the input is ready for the line breaks.
    if (text && text->Value.find('\n') != std::string::npos)
        dataTextInput->SetMultiline(true);
    const auto *const number = As<int32_t>(dataField);
    const auto *const natural = As<uint32_t>(dataField);
    const bool isNumber = number || natural;
    // Whole numbers take integer input whatever the field's options ask for; other fields follow
    // their options.
    dataTextInput->SetContentType(isNumber ? TextFieldContent::Integer : dataField->Options.ContentType);
    dataTextInput->SetTextWithoutNotify(text      ? text->Value
                                        : number  ? ToText(number->Value)
                                        : natural ? ToText(natural->Value)
                                                  : "");
}

// Shared by whole numbers and fractions. Returns true only if the text is a number that differs
// from the field's value, so ending an edit without a change raises no event.
template <typename T>
static bool Take(GenericDataField<T> &field, const std::string &text) {
    const std::optional<T> number = TryParse<T>(text);
    if (!number || *number == field.Value)
        return false;
    field.Value = *number;
    return true;
}

// Writes the text in the field's own type and reports only a real change. ShowValue reads through
// dataField, hence the check before it.
void GenericDataTextInput::OnEndEdit(const std::string &text) {
    bool isChanged = false;
    if (auto *const number = As<int32_t>(dataField))
        isChanged = Take(*number, text);
    else if (auto *const natural = As<uint32_t>(dataField))
        isChanged = Take(*natural, text);
    else if (auto *const own = As<std::string>(dataField); own && own->Value != text) {
        own->Value = text;
        isChanged = true;
    }
    if (isChanged)
        InvokeDataChangeEvent();
    // If the text was no number, the old value comes back.
    if (dataField)
        ShowValue();
}

void GenericDataTextInput::OnOptionsButtonClick() {
    const auto *const text = As<std::string>(dataField);
    if (text && text->Options.OnComboOptionClick)
        text->Options.OnComboOptionClick(text->Value);
}

// ShowValue and OnEndEdit know only texts, int32_t and uint32_t. Smaller numbers are therefore
// widened to one of the two number types, and 64-bit ones pass as text.
void GenericDataTextInput::Describe(TypeDescription<GenericDataTextInput> type) {
    type.Base<GenericAbstractDataEditor>()
        .Fields<&GenericDataTextInput::dataTextInput>()
        .Methods<&GenericDataTextInput::OnOptionsButtonClick>()
        .Mark(EditedTypes{EditedText(), EditedNumber<int8_t, int32_t>(), EditedNumber<int16_t, int32_t>(),
                          EditedNumber<int32_t>(), EditedNumber<uint8_t, uint32_t>(),
                          EditedNumber<uint16_t, uint32_t>(), EditedNumber<uint32_t>(), EditedLongNumber<int64_t>(),
                          EditedLongNumber<uint64_t>()});
}
DESCRIBED_TYPE(GenericDataTextInput, "LevelEditor.GenericDataTextInput")

// --- Toggles ---

void GenericDataToggle::OnCreated() {
    dataToggle->ValueChanged.Add(Delegate(this, &GenericDataToggle::OnValueChanged));
}

void GenericDataToggle::Initialize(const GenericField &newField, Action changedEvent) {
    GenericAbstractDataEditor::Initialize(newField, std::move(changedEvent));
    dataToggle->SetInteractable(newField->Options.Editable);
    if (const auto *const choice = As<bool>(newField))
        dataToggle->SetOnWithoutNotify(choice->Value);
}

void GenericDataToggle::OnValueChanged(bool isOn) {
    // Comparing with the stored value drops a notification that brings nothing new.
    auto *const choice = As<bool>(dataField);
    if (!choice || choice->Value == isOn)
        return;
    choice->Value = isOn;
    InvokeDataChangeEvent();
}

void GenericDataToggle::Describe(TypeDescription<GenericDataToggle> type) {
    type.Base<GenericAbstractDataEditor>().Fields<&GenericDataToggle::dataToggle>().Mark(Edits<bool>());
}
DESCRIBED_TYPE(GenericDataToggle, "LevelEditor.GenericDataToggle")

// --- Vectors ---

// Casts the field to its own vector type, and calls the action with it.
template <typename F>
static void ForVector(const GenericField &field, F &&action) {
    // The pointers only carry a type and are never dereferenced. The fold tries the kinds of
    // VectorValue in their order and stops at the first match, so the action runs at most once,
    // and not at all for a field that holds none of them.
    const auto tryKind = [&]<typename V>(const V *) {
        auto *const own = As<V>(field);
        if (own)
            action(*own);
        return own != nullptr;
    };
    [&]<typename... Kinds>(const std::variant<Kinds...> *) {
        (void)(tryKind(static_cast<Kinds *>(nullptr)) || ...);
    }(static_cast<const Norvex::VectorValue *>(nullptr));
}

void GenericDataVector::OnCreated() {
    dataVectorInput->OnValuesChange.Add(Delegate(this, &GenericDataVector::OnValuesChange));
}

void GenericDataVector::Initialize(const GenericField &newField, Action changedEvent) {
    GenericAbstractDataEditor::Initialize(newField, std::move(changedEvent));
    dataVectorInput->SetInteractable(newField->Options.Editable);
    static const std::vector<std::string> axes{"x", "y", "z", "w"};
    // This form of any_cast gives null if Data holds something else, and then the axis names serve
    // as labels.
    const auto *const labels = std::any_cast<std::vector<std::string>>(&newField->Options.Data);
    ForVector(newField, [&](const auto &field) { dataVectorInput->SetValue(field.Value, labels ? *labels : axes); });
}

void GenericDataVector::OnValuesChange(const Norvex::VectorValue &value) {
    bool isTaken = false;
    ForVector(dataField, [&](auto &field) {
        // Only a value of exactly the field's type is taken. A Vector3 for a Vector2 field, for
        // example, is dropped, and no event follows.
        if (const auto *const same = std::get_if<std::decay_t<decltype(field.Value)>>(&value)) {
            field.Value = *same;
            isTaken = true;
        }
    });
    if (isTaken)
        InvokeDataChangeEvent();
}

void GenericDataVector::OnOptionsButtonClick() {
    if (dataField && dataField->Options.OnVectorOptionClick)
        dataField->Options.OnVectorOptionClick(*dataField);
}

// A Rect is edited as a Vector4 whose z and w carry the width and height. The labels in
// Options.Data, which Initialize reads, show this to the user.
static EditedType EditedRect() {
    return {&typeid(Rect), [](void *value, const FieldHints &, const GenericField &former) {
                Rect &own = *static_cast<Rect *>(value);
                const BoundField bound = BindField<Vector4>(
                    former, [&own] { return Vector4(own.x, own.y, own.width, own.height); },
                    [&own](const Vector4 &sides) { own = {sides.x, sides.y, sides.z, sides.w}; });
                bound.field->Options.Data = std::vector<std::string>{"x", "y", "w", "h"};
                return bound;
            }};
}

void GenericDataVector::Describe(TypeDescription<GenericDataVector> type) {
    type.Base<GenericAbstractDataEditor>()
        .Fields<&GenericDataVector::dataVectorInput>()
        .Methods<&GenericDataVector::OnOptionsButtonClick>()
        .Mark(EditedTypes{EditedType::Of<Vector2>(), EditedType::Of<Vector3>(), EditedType::Of<Vector4>(),
                          EditedType::Of<Vector2Int>(), EditedType::Of<Vector3Int>(), EditedRect()});
}
DESCRIBED_TYPE(GenericDataVector, "LevelEditor.GenericDataVector")

// --- Fractions ---

void GenericDataFraction::OnCreated() { input->EditEnded.Add(Delegate(this, &GenericDataFraction::OnEndEdit)); }

void GenericDataFraction::Initialize(const GenericField &newField, Action changedEvent) {
    GenericAbstractDataEditor::Initialize(newField, std::move(changedEvent));
    input->SetInteractable(newField->Options.Editable);
    ShowValue();
}

// A field of neither type leaves the input's text as it is.
void GenericDataFraction::ShowValue() {
    if (const auto *const number = As<float>(dataField))
        input->SetTextWithoutNotify(ToText(number->Value));
    else if (const auto *const exact = As<double>(dataField))
        input->SetTextWithoutNotify(ToText(exact->Value));
}

void GenericDataFraction::OnEndEdit(const std::string &text) {
    bool isChanged = false;
    if (auto *const number = As<float>(dataField))
        isChanged = Take(*number, text);
    else if (auto *const exact = As<double>(dataField))
        isChanged = Take(*exact, text);
    if (isChanged)
        InvokeDataChangeEvent();
    // Brings back the old number after a text that Take refused, and shows an accepted one in the
    // form that ToText gives it.
    ShowValue();
}

void GenericDataFraction::Describe(TypeDescription<GenericDataFraction> type) {
    // Both types are shown as they are, so EditedNumber only applies the limits. Being no
    // integers, they never get a slider range.
    type.Base<GenericAbstractDataEditor>().Fields<&GenericDataFraction::input>().Mark(
        EditedTypes{EditedNumber<float>(), EditedNumber<double>()});
}
DESCRIBED_TYPE(GenericDataFraction, "LevelEditor.GenericDataFraction")

// --- Notes ---

void GenericDataNote::Initialize(const GenericField &newField, Action changedEvent) {
    GenericAbstractDataEditor::Initialize(newField, std::move(changedEvent));
    // The text is taken once per Initialize, so a later change of the value shows only after the
    // next one. Nothing here writes to the field.
    label->SetText(newField->ToString());
}

void GenericDataNote::Describe(TypeDescription<GenericDataNote> type) {
    type.Base<GenericAbstractDataEditor>().Fields<&GenericDataNote::label>();
}
DESCRIBED_TYPE(GenericDataNote, "LevelEditor.GenericDataNote")

// --- Assets ---

static constexpr std::string_view noAsset = "None";

void GenericDataAssetName::OnCreated() {
    choices->Opening.Add(Delegate(this, &GenericDataAssetName::OnOpening));
    choices->OnSelect.Add(Delegate(this, &GenericDataAssetName::OnSelect));
}

void GenericDataAssetName::Initialize(const GenericField &newField, Action changedEvent) {
    GenericAbstractDataEditor::Initialize(newField, std::move(changedEvent));
    choices->SetInteractable(newField->Options.Editable);
    // Shows the name without asking for the choices, which OnOpening fetches only when they are
    // needed.
    if (const auto *const name = As<AssetName>(newField))
        choices->ShowOther(std::string(name->Value.identifier.empty() ? noAsset : name->Value.identifier));
}

void GenericDataAssetName::OnOpening() {
    const auto *const name = As<AssetName>(dataField);
    const auto *const find = std::any_cast<AssetChoices>(&dataField->Options.Data);
    if (!name || !find)
        return;
    std::vector<std::string> names = (*find)();
    // The entry for no asset takes place 0 and moves the others up by one: of the names a and b, b
    // ends up at 2. An empty identifier therefore selects place 0, and a name that isn't offered
    // is shown without being selected.
    names.insert(names.begin(), std::string(noAsset));
    choices->SetTexts(names);
    const int now = name->Value.identifier.empty() ? 0 : choices->FindItem(name->Value.identifier);
    if (now < 0)
        choices->ShowOther(name->Value.identifier);
    else
        choices->SetSelectedIndexWithoutNotify(now);
}

void GenericDataAssetName::OnSelect(int index, const std::shared_ptr<Norvex::IconListItem> &item) {
    auto *const name = As<AssetName>(dataField);
    // The place decides and not the name, so the text shown for no asset never gets into the
    // identifier from place 0.
    const std::string identifier = index == 0 ? "" : item->name;
    if (!name || name->Value.identifier == identifier)
        return;
    name->Value.identifier = identifier;
    InvokeDataChangeEvent();
}

void GenericDataAssetName::Describe(TypeDescription<GenericDataAssetName> type) {
    type.Base<GenericAbstractDataEditor>().Fields<&GenericDataAssetName::choices>();
}
DESCRIBED_TYPE(GenericDataAssetName, "LevelEditor.GenericDataAssetName")

}
