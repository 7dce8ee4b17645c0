#include "Hostside/Canvas/TextField.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

#include <algorithm>

namespace Hostside {

static constexpr std::string_view passwordMark = "•";

// Draws the caret, or what is selected.
class TextCaret final : public Graphic {
public:
    void Show(const TextLayout &layout, size_t from, size_t to) {
        areas.clear();
        if (from == to) {
            Rect caret = layout.CaretAt(from);
            caret.width = 3;
            areas.push_back(caret);
        }
        for (const TextLine &line : layout.Lines()) {
            if (from == to || line.end < from || line.begin >= to)
                continue;
            const float left = layout.CaretAt(std::max(from, line.begin)).x;
            const float right = to < line.end ? layout.CaretAt(to).x : line.area.XMax();
            areas.push_back({left, line.area.y, right - left, line.area.height});
        }
        SetShapeDirty();
    }

    static void Describe(TypeDescription<TextCaret> type) { type.Base<Graphic>(); }

protected:
    void BuildShape(std::vector<Vertex> &corners) override {
        for (const Rect &area : areas) {
            for (const Vector2 &place : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)})
                corners.push_back({.position = area.Min() + area.Size() * place});
        }
    }

private:
    std::vector<Rect> areas;
};
DESCRIBED_TYPE(TextCaret, "Hostside.TextCaret")

DESCRIBED_ENUM(TextFieldContent, "Hostside.TextFieldContent", {"Standard", TextFieldContent::Standard},
               {"Integer", TextFieldContent::Integer}, {"Decimal", TextFieldContent::Decimal},
               {"Alphanumeric", TextFieldContent::Alphanumeric}, {"Password", TextFieldContent::Password})

void TextField::Describe(TypeDescription<TextField> type) {
    type.Base<Selectable>()
        .Fields<&TextField::text, &TextField::label, &TextField::placeholder, &TextField::contentType,
                &TextField::characterLimit>()
        .Field<&TextField::isMultiline>("multiline")
        .Field<&TextField::isReadOnly>("readOnly")
        .Fields<&TextField::onValueChanged, &TextField::onEndEdit>();
}
DESCRIBED_TYPE(TextField, "Hostside.TextField")

// --- The text ---

std::string TextField::Allowed(std::string_view typed, std::string_view before, std::string_view after) const {
    std::string allowed;
    size_t room = std::numeric_limits<size_t>::max();
    if (characterLimit > 0) {
        const size_t used = ToUtf32(before).size() + ToUtf32(after).size();
        room = size_t(characterLimit) > used ? size_t(characterLimit) - used : 0;
    }
    const bool isNumber = contentType == TextFieldContent::Integer || contentType == TextFieldContent::Decimal;
    for (; !typed.empty() && room > 0;) {
        const char32_t character = TakeCharacter(typed);
        const bool isFirst = before.empty() && allowed.empty();
        const bool isPoint = character == '.' && contentType == TextFieldContent::Decimal;
        bool fits = character >= ' ' && character != 127;
        if (character == '\n')
            fits = isMultiline;
        else if (isNumber)
            fits = (character >= '0' && character <= '9') || (character == '-' && isFirst && !after.starts_with('-')) ||
                   (isPoint && !Contains(std::string(before) + allowed + std::string(after), "."));
        else if (contentType == TextFieldContent::Alphanumeric)
            fits = IsLetter(character) || IsDigit(character);
        if (!fits)
            continue;
        AppendCharacter(allowed, character);
        --room;
    }
    return allowed;
}

void TextField::Set(std::string_view newText, bool notifies) {
    std::string allowed = Allowed(newText, {}, {});
    if (allowed == text)
        return;
    text = std::move(allowed);
    caret = anchor = std::min(caret, text.size());
    // Not inside a character.
    if (caret < text.size() && (text[caret] & 0xC0) == 0x80)
        caret = anchor = Before(caret);
    if (notifies)
        OnEdited();
    else
        Show();
}

void TextField::SetContentType(TextFieldContent type) {
    contentType = type;
    Set(std::string(text), true);
    Show();
}

void TextField::SetCharacterLimit(int limit) {
    characterLimit = limit;
    Set(std::string(text), true);
}

void TextField::OnEdited() {
    Show();
    // Handlers may set the text again.
    const std::string edited = text;
    const EventList calls = onValueChanged;
    ValueChanged.Raise(edited);
    calls.Invoke(edited);
}

void TextField::Type(std::string_view typed) {
    const auto [from, to] = std::minmax(caret, anchor);
    const std::string allowed =
        Allowed(typed, std::string_view(text).substr(0, from), std::string_view(text).substr(to));
    if (allowed.empty())
        return;
    text.replace(from, to - from, allowed);
    caret = anchor = from + allowed.size();
    OnEdited();
}

void TextField::Erase(size_t from, size_t to) {
    if (from == to)
        return;
    text.erase(from, to - from);
    caret = anchor = from;
    OnEdited();
}

// --- The keyboard ---

void TextField::Activate() {
    if (EventSystem *events = EventSystem::Current())
        events->SetSelectedObject(Host());
    SelectAll();
}

void TextField::Deactivate() {
    EventSystem *events = EventSystem::Current();
    if (events && events->SelectedObject() == Host())
        events->SetSelectedObject(nullptr);
}

void TextField::SelectAll() {
    anchor = 0;
    MoveCaret(text.size(), true);
}

void TextField::OnSelect() {
    Selectable::OnSelect();
    isFocused = MayBeUsed();
    ShowCaret();
}

void TextField::OnDeselect() {
    Selectable::OnDeselect();
    if (!std::exchange(isFocused, false))
        return;
    ShowCaret();
    EndEdit();
}

void TextField::EndEdit() {
    const std::string ended = text;
    const EventList calls = onEndEdit;
    EditEnded.Raise(ended);
    calls.Invoke(ended);
}

void TextField::OnUpdateSelected() {
    if (!isFocused)
        return;
    if (!isReadOnly && !Input::TypedText().empty())
        Type(Input::TypedText());
    HandleKeys();
}

// A key that is held types again and again.
void TextField::HandleKeys() {
    const bool selects = Input::IsHeld(KeyCode::LeftShift) || Input::IsHeld(KeyCode::RightShift);
    const auto [from, to] = std::minmax(caret, anchor);
    if (Input::IsHeld(KeyCode::LeftControl) || Input::IsHeld(KeyCode::RightControl))
        HandleClipboard();
    if (keys.IsTyped(KeyCode::LeftArrow))
        MoveCaret(Before(caret), selects);
    if (keys.IsTyped(KeyCode::RightArrow))
        MoveCaret(After(caret), selects);
    if (keys.IsTyped(KeyCode::UpArrow))
        MoveCaret(OneLine(caret, 1), selects);
    if (keys.IsTyped(KeyCode::DownArrow))
        MoveCaret(OneLine(caret, -1), selects);
    if (Input::WentDown(KeyCode::Home))
        MoveCaret(0, selects);
    if (Input::WentDown(KeyCode::End))
        MoveCaret(text.size(), selects);
    if (isReadOnly)
        return;
    if (keys.IsTyped(KeyCode::Backspace))
        Erase(from == to ? Before(from) : from, to);
    if (keys.IsTyped(KeyCode::Delete))
        Erase(from, from == to ? After(to) : to);
    if (!Input::WentDown(KeyCode::Return))
        return;
    if (isMultiline)
        return Type("\n");
    const std::string submitted = text;
    Deactivate();
    Submitted.Raise(submitted);
}

void TextField::HandleClipboard() {
    if (Input::WentDown(KeyCode('a')))
        SelectAll();
    const auto [from, to] = std::minmax(caret, anchor);
    const bool cuts = Input::WentDown(KeyCode('x'));
    // Whoever sees a password as marks must not be able to take it away.
    if ((cuts || Input::WentDown(KeyCode('c'))) && from != to && contentType != TextFieldContent::Password) {
        Device::SetClipboard(text.substr(from, to - from));
        if (cuts && !isReadOnly)
            Erase(from, to);
    }
    if (Input::WentDown(KeyCode('v')) && !isReadOnly)
        Type(Device::Clipboard());
}

void TextField::MoveCaret(size_t place, bool selects) {
    caret = place;
    if (!selects)
        anchor = place;
    ShowCaret();
}

size_t TextField::Before(size_t place) const {
    while (place > 0 && (text[--place] & 0xC0) == 0x80) {
    }
    return place;
}

size_t TextField::After(size_t place) const {
    while (place < text.size() && (text[++place] & 0xC0) == 0x80) {
    }
    return std::min(place, text.size());
}

size_t TextField::OneLine(size_t place, float direction) const {
    if (!label)
        return place;
    const TextLayout &layout = label->LaidOut();
    const Rect here = layout.CaretAt(ToShown(place));
    return FromShown(layout.PlaceAt(here.Center() + Vector2(0, here.height * direction)));
}

// --- The pointer ---

size_t TextField::PlaceAt(const PointerEvent &event) const {
    const std::optional<Vector2> point =
        label ? label->GetRectTransform()->ScreenToLocal(event.position, event.PressCamera()) : std::nullopt;
    return point ? FromShown(label->LaidOut().PlaceAt(*point)) : caret;
}

void TextField::OnPointerDown(PointerEvent &event) {
    Selectable::OnPointerDown(event);
    if (isFocused && event.button == PointerButton::Left)
        MoveCaret(PlaceAt(event), false);
}

void TextField::OnDrag(PointerEvent &event) {
    if (isFocused && event.button == PointerButton::Left)
        MoveCaret(PlaceAt(event), true);
}

// --- How it looks ---

size_t TextField::ToShown(size_t place) const {
    if (contentType != TextFieldContent::Password)
        return place;
    return ToUtf32(std::string_view(text).substr(0, place)).size() * passwordMark.size();
}

size_t TextField::FromShown(size_t place) const {
    if (contentType != TextFieldContent::Password)
        return std::min(place, text.size());
    size_t real = 0;
    for (size_t marks = place / passwordMark.size(); marks > 0; --marks)
        real = After(real);
    return real;
}

void TextField::Show() {
    if (label) {
        std::string shown = text;
        if (contentType == TextFieldContent::Password) {
            shown.clear();
            for (size_t marks = ToUtf32(text).size(); marks > 0; --marks)
                shown += passwordMark;
        }
        label->SetRich(false);
        label->SetWraps(isMultiline);
        label->SetText(shown);
    }
    if (placeholder)
        placeholder->SetEnabled(text.empty());
    ShowCaret();
}

void TextField::ShowCaret() {
    if (!label || !IsActiveAndEnabled())
        return;
    if (!caretGraphic && isFocused) {
        caretGraphic = SceneObject::New("Caret", label->GetTransform())->AddComponent<TextCaret>();
        caretGraphic->SetRaycastTarget(false);
        caretGraphic->GetRectTransform()->Stretch();
    }
    if (!caretGraphic)
        return;
    caretGraphic->SetEnabled(isFocused);
    const auto [from, to] = std::minmax(caret, anchor);
    caretGraphic->SetColor(label->Color().WithAlpha(from == to ? label->Color().a : 0.3f));
    caretGraphic->Show(label->LaidOut(), ToShown(from), ToShown(to));

    // Long text moves so that the caret stays inside, and fills the room as far as it can.
    RectTransform &rect = *label->GetRectTransform();
    const RectTransform *window = rect.ParentRect();
    if (isMultiline || !window)
        return;
    const auto placeOf = [&](size_t place) { return rect.LocalPosition().x + label->LaidOut().CaretAt(place).x; };
    const float left = window->Rect().x, right = window->Rect().XMax() - 3, x = placeOf(ToShown(caret));
    const float beyond = std::max(x - right, 0.0f) + std::min(x - left, 0.0f);
    const float hidden = left - placeOf(0) + beyond, free = right - placeOf(ToShown(text.size())) + beyond;
    const float back = std::max(std::min(hidden, free), 0.0f);
    rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector2(back - beyond, 0));
}

void TextField::OnEnabled() {
    Selectable::OnEnabled();
    Show();
}

void TextField::OnDisabled() {
    if (isFocused)
        OnDeselect();
    Selectable::OnDisabled();
}

void TextField::OnFieldsChanged() {
    Selectable::OnFieldsChanged();
    Show();
}

}
