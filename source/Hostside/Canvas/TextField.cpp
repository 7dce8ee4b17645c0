/*
 * Lets the player edit UTF-8 text with keyboard, pointer and clipboard, and draws the caret or the
 * selection over the label. The members caret and anchor are byte offsets into the text; the
 * selection lies between them and is empty when they are equal. Typed and pasted text goes through
 * Type, which filters it with Allowed, remembers the old state for undo and calls OnEdited to
 * refresh the label and tell the listeners. Keys count only while isFocused is true, which
 * OnSelect sets and OnDeselect clears. A password's label shows other bytes than the text holds,
 * so ToShown and FromShown convert places between the two.
 */
#include "Hostside/Canvas/TextField.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/MouseCursor.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

static constexpr std::string_view passwordMark = "•";

// Draws the caret, or what is selected.
class TextCaret final : public Graphic {
public:
    // Takes places in the shown text, with from not above to. Equal places give one caret
    // rectangle; otherwise each line touched by the selection gets a rectangle of its own.
    void Show(const TextLayout &layout, size_t from, size_t to, float caretWidth) {
        areas.clear();
        if (from == to) {
            Rect caret = layout.CaretAt(from);
            caret.width = caretWidth;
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
            // Each area adds its four corners in a row, going around the rectangle.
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
               {"Alphanumeric", TextFieldContent::Alphanumeric}, {"Password", TextFieldContent::Password},
               {"Custom", TextFieldContent::Custom})

void TextField::Describe(TypeDescription<TextField> type) {
    type.Base<Selectable>()
        .Fields<&TextField::text, &TextField::label, &TextField::placeholder, &TextField::contentType,
                &TextField::characterLimit>()
        .Field<&TextField::isMultiline>("multiline")
        .Field<&TextField::isReadOnly>("readOnly")
        .Fields<&TextField::revertsOnEscape, &TextField::caretWidth, &TextField::selectionColor,
                &TextField::onValueChanged, &TextField::onEndEdit>();
}
DESCRIBED_TYPE(TextField, "Hostside.TextField")

// --- The text ---

std::string TextField::Allowed(std::string_view typed, std::string_view before, std::string_view after) const {
    std::string allowed;
    // The limit counts characters, not bytes, and zero or less means none. With a limit of 5, "ab"
    // before and "c" after, two more fit, so "xyz" gives "xy". A selection about to be replaced is
    // in neither part and takes no room.
    size_t room = std::numeric_limits<size_t>::max();
    if (characterLimit > 0) {
        const size_t used = ToUtf32(before).size() + ToUtf32(after).size();
        room = size_t(characterLimit) > used ? size_t(characterLimit) - used : 0;
    }
    const bool isNumber = contentType == TextFieldContent::Integer || contentType == TextFieldContent::Decimal;
    for (; !typed.empty() && room > 0;) {
        // Takes the character off the front of the view, so the loop moves on even when the
        // character is refused.
        char32_t character = TakeCharacter(typed);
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
        else if (contentType == TextFieldContent::Custom && fits && filter) {
            const std::string whole = std::string(before) + allowed + std::string(after);
            // The filter gets the text as it stands so far, the index in characters where the new
            // one would go, and the character. It may return another one, which is not checked
            // again, or 0 to refuse it. Line breaks and control characters never get here.
            character = filter(whole, int32_t(ToUtf32(before).size() + ToUtf32(allowed).size()), character);
            fits = character != 0;
        }
        if (!fits)
            continue;
        AppendCharacter(allowed, character);
        --room;
    }
    return allowed;
}

void TextField::Set(std::string_view newText, bool notifies) {
    // The whole text is filtered as if typed into an empty field. If the result equals the present
    // text, nothing happens: no handler runs, and history and caret stay.
    std::string allowed = Allowed(newText, {}, {});
    if (allowed == text)
        return;
    text = std::move(allowed);
    // From now on, Revert comes back to this text and not to the one from when the field got the
    // focus.
    textBefore = text;
    past.clear();
    undone.clear();
    caret = anchor = std::min(caret, text.size());
    // The caret must not stand inside a character.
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
    // Needed even if the text has stayed the same, since the label may have to change between
    // letters and marks.
    Show();
}

void TextField::SetCharacterFilter(CharacterFilter newFilter) {
    // Stored first, because SetContentType sends the present text through the new filter.
    filter = std::move(newFilter);
    SetContentType(TextFieldContent::Custom);
}

void TextField::SetCharacterLimit(int limit) {
    characterLimit = limit;
    Set(std::string(text), true);
}

void TextField::OnEdited() {
    Show();
    // Copied, since handlers may set the text again.
    const std::string edited = text;
    const EventList calls = onValueChanged;
    ValueChanged.Raise(edited);
    calls.Invoke(edited);
}

void TextField::Type(std::string_view typed, Edit kind) {
    // The caret may stand on either side of the anchor, so the two are put in order first.
    const size_t from = std::min(caret, anchor), to = std::max(caret, anchor);
    const std::string allowed =
        Allowed(typed, std::string_view(text).substr(0, from), std::string_view(text).substr(to));
    if (allowed.empty())
        return;
    // Comes after the check, so that refused input leaves no step in the history and keeps the
    // selection, and before the change, so that the old text is stored.
    Remember(kind);
    text.replace(from, to - from, allowed);
    caret = anchor = from + allowed.size();
    // A blank ends a step of the history, so that words are undone one by one.
    if (allowed.ends_with(' '))
        lastEdit = Edit::None;
    OnEdited();
}

void TextField::Erase(size_t from, size_t to) {
    if (from == to)
        return;
    Remember(Edit::Erasing);
    text.erase(from, to - from);
    caret = anchor = from;
    OnEdited();
}

// Call this before changing the text. Edits of the same kind in a row share one step, except for
// Other, where each is its own. Typing "hello world" stores the empty text at "h" and "hello " at
// "w", so one undo brings back "hello " and the next the empty text. A new edit also drops
// everything that could be redone.
void TextField::Remember(Edit kind) {
    static constexpr size_t most = 100;
    undone.clear();
    if (std::exchange(lastEdit, kind) == kind && kind != Edit::Other)
        return;
    // When the history is full, the oldest step gives way.
    if (past.size() == most)
        past.erase(past.begin());
    past.push_back({text, caret});
}

// Undo and redo are the same move between two stacks: the present state goes onto one, and the
// newest state of the other takes its place.
void TextField::Recall(std::vector<Moment> &from, std::vector<Moment> &to) {
    if (from.empty() || isReadOnly)
        return;
    to.push_back({text, caret});
    text = std::move(from.back().text);
    caret = anchor = from.back().caret;
    from.pop_back();
    // The next edit must start a step of its own instead of joining one from before the undo.
    lastEdit = Edit::None;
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
    // Leaves the selection alone if another object has it by now.
    if (events && events->SelectedObject() == Host())
        events->SetSelectedObject(nullptr);
}

void TextField::SelectAll() { Select(0, text.size()); }

void TextField::Select(size_t from, size_t to) {
    // The anchor goes to the first place and the caret to the second, so a later Shift and arrow
    // key moves the second end. Places past the end are cut to the length.
    anchor = std::min(from, text.size());
    MoveCaret(std::min(to, text.size()), true);
}

void TextField::OnSelect() {
    Selectable::OnSelect();
    isFocused = MayBeUsed();
    // Kept for Revert.
    textBefore = text;
    ShowCaret();
}

void TextField::OnDeselect() {
    Selectable::OnDeselect();
    // The flag is cleared before the handlers run, so the end of an edit is told once, even if
    // OnDisabled has already come through here.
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
    // Asked again, since the keys may have ended the edit.
    if (isFocused)
        BlinkCaret();
}

static bool IsEitherHeld(KeyCode left, KeyCode right) { return Input::IsHeld(left) || Input::IsHeld(right); }

void TextField::HandleKeys() {
    const bool byWords = IsEitherHeld(KeyCode::LeftControl, KeyCode::RightControl);
    if (byWords)
        HandleControl();
    HandleArrows(byWords, IsEitherHeld(KeyCode::LeftShift, KeyCode::RightShift));
    // Read only now, since the shortcuts and arrows above may have moved both ends.
    const size_t from = std::min(caret, anchor), to = std::max(caret, anchor);
    if (!isReadOnly && keys.IsTyped(KeyCode::Backspace))
        Erase(from < to ? from : byWords ? WordBefore(from) : Before(from), to);
    else if (!isReadOnly && keys.IsTyped(KeyCode::Delete))
        Erase(from, from < to ? to : byWords ? WordAfter(to) : After(to));
    HandleEnd();
}

void TextField::HandleArrows(bool byWords, bool selects) {
    // A plain arrow key first gives up the selection and goes to its edge: from 2 to 6, left ends
    // at 2 and right at 6.
    const bool leavesSelection = caret != anchor && !selects && !byWords;
    if (keys.IsTyped(KeyCode::LeftArrow))
        MoveCaret(leavesSelection ? std::min(caret, anchor) : byWords ? WordBefore(caret) : Before(caret), selects);
    if (keys.IsTyped(KeyCode::RightArrow))
        MoveCaret(leavesSelection ? std::max(caret, anchor) : byWords ? WordAfter(caret) : After(caret), selects);
    if (keys.IsTyped(KeyCode::UpArrow))
        MoveCaret(OneLine(caret, 1), selects);
    if (keys.IsTyped(KeyCode::DownArrow))
        MoveCaret(OneLine(caret, -1), selects);
    if (Input::WentDown(KeyCode::Home))
        MoveCaret(byWords ? 0 : LineEnd(caret, true), selects);
    if (Input::WentDown(KeyCode::End))
        MoveCaret(byWords ? text.size() : LineEnd(caret, false), selects);
}

void TextField::HandleControl() {
    if (Input::WentDown(KeyCode('a')))
        SelectAll();
    if (Input::WentDown(KeyCode('c')))
        Copy();
    if (Input::WentDown(KeyCode('x')))
        Cut();
    if (Input::WentDown(KeyCode('v')))
        Paste();
    const bool isShifted = IsEitherHeld(KeyCode::LeftShift, KeyCode::RightShift);
    // Tested before the plain Z, since Control, Shift and Z must redo and not undo.
    if (Input::WentDown(KeyCode('y')) || (Input::WentDown(KeyCode('z')) && isShifted))
        Recall(undone, past);
    else if (Input::WentDown(KeyCode('z')))
        Recall(past, undone);
}

void TextField::Copy() const {
    // A password is only seen as marks, so it must not be copied out either.
    if (HasSelection() && contentType != TextFieldContent::Password)
        Device::SetClipboard(text.substr(std::min(caret, anchor), std::max(caret, anchor) - std::min(caret, anchor)));
}

void TextField::Cut() {
    Copy();
    // In a password field nothing was copied, so nothing is erased either; otherwise the text
    // would be lost. A read-only field only copies.
    if (!isReadOnly && contentType != TextFieldContent::Password)
        Erase(std::min(caret, anchor), std::max(caret, anchor));
}

void TextField::Paste() {
    if (isReadOnly)
        return;
    // Keeps words apart: tabs become blanks, and in a single-line field the ends of lines do, too.
    std::string pasted = Replace(Device::Clipboard(), "\t", " ");
    if (!isMultiline)
        pasted = Replace(TrimEnd(pasted, "\r\n"), "\n", " ");
    Type(pasted, Edit::Other);
}

TextField *TextField::Focused() {
    const EventSystem *events = EventSystem::Current();
    const SceneObject *selected = events ? events->SelectedObject() : nullptr;
    TextField *field = selected ? selected->GetComponent<TextField>() : nullptr;
    return field && field->IsFocused() ? field : nullptr;
}

void TextField::Revert() {
    // The old text is put back before the focus goes, so that handlers told of the end get the old
    // text.
    if (!isReadOnly)
        Set(std::string(textBefore), true);
    Deactivate();
}

void TextField::HandleEnd() {
    if (revertsOnEscape && Input::WentDown(KeyCode::Escape))
        return Revert();
    if (isReadOnly || !Input::WentDown(KeyCode::Return))
        return;
    // In a multi-line field Return starts a new line, and only Return with Control submits.
    if (isMultiline && !IsEitherHeld(KeyCode::LeftControl, KeyCode::RightControl)) {
        Input::Take(KeyCode::Return);
        return Type("\n", Edit::Other);
    }
    // Copied before the focus goes, since handlers of the end may set the text.
    const std::string submitted = text;
    Deactivate();
    Submitted.Raise(submitted);
}

void TextField::MoveCaret(size_t place, bool selects) {
    caret = place;
    if (!selects)
        anchor = place;
    // An edit after the caret has moved is a new step for undo.
    lastEdit = Edit::None;
    ShowCaret();
}

// Steps back over UTF-8 continuation bytes, which look like 10xxxxxx, to the first byte of the
// previous character. In "aé", 3 bytes long, the place before 3 is 1. At 0 it stays 0.
size_t TextField::Before(size_t place) const {
    while (place > 0 && (text[--place] & 0xC0) == 0x80) {
    }
    return place;
}

size_t TextField::After(size_t place) const {
    // Reading at the place just past the end is allowed for a std::string and gives a zero byte,
    // which ends the loop.
    while (place < text.size() && (text[++place] & 0xC0) == 0x80) {
    }
    return std::min(place, text.size());
}

// Asks about the character that begins at this place; the end of the text counts as a blank.
static bool IsInWord(std::string_view text, size_t place) {
    text.remove_prefix(place);
    const char32_t character = text.empty() ? U' ' : TakeCharacter(text);
    return IsLetter(character) || IsDigit(character) || character == '_';
}

size_t TextField::WordBefore(size_t place) const {
    // Stopping at words would show where they lie in a password, so it counts as one word.
    if (contentType == TextFieldContent::Password)
        return 0;
    // Passes blanks and punctuation first, then the word: in "one, two", place 5 leads over the
    // blank and comma to 3 and on to 0.
    while (place > 0 && !IsInWord(text, Before(place)))
        place = Before(place);
    while (place > 0 && IsInWord(text, Before(place)))
        place = Before(place);
    return place;
}

size_t TextField::WordAfter(size_t place) const {
    if (contentType == TextFieldContent::Password)
        return text.size();
    // Stops behind a word, not before the next: in "one, two", 0 leads to 3, and 3 leads to 8.
    while (place < text.size() && !IsInWord(text, place))
        place = After(place);
    while (place < text.size() && IsInWord(text, place))
        place = After(place);
    return place;
}

size_t TextField::LineEnd(size_t place, bool isAtStart) const {
    if (!isMultiline)
        return isAtStart ? 0 : text.size();
    // In "ab\ncd", place 4 has its line start at 3, behind the break at 2, and its end at 5, where
    // no further break is found. At place 0 the subtraction wraps around, so the result of that
    // search is ignored below.
    const size_t end = isAtStart ? text.rfind('\n', place - 1) : text.find('\n', place);
    if (isAtStart)
        return place == 0 || end == std::string::npos ? 0 : end + 1;
    return std::min(end, text.size());
}

size_t TextField::OneLine(size_t place, float direction) const {
    if (!label)
        return place;
    const TextLayout &layout = label->LaidOut();
    // Goes by what is laid out, so wrapped lines count too: the point one caret height above or
    // below the caret's middle is turned back into a place.
    const Rect here = layout.CaretAt(ToShown(place));
    return FromShown(layout.PlaceAt(here.Center() + Vector2(0, here.height * direction)));
}

// --- The pointer ---

size_t TextField::PlaceAt(const PointerEvent &event) const {
    const std::optional<Vector2> point =
        label ? label->GetRectTransform()->ScreenToLocal(event.position, event.PressCamera()) : std::nullopt;
    // Without a label or a point on it, the caret stays where it is.
    return point ? FromShown(label->LaidOut().PlaceAt(*point)) : caret;
}

void TextField::OnPointerEnter(PointerEvent &event) {
    Selectable::OnPointerEnter(event);
    isUnderPointer = true;
}

void TextField::OnPointerExit(PointerEvent &event) {
    Selectable::OnPointerExit(event);
    isUnderPointer = false;
}

void TextField::OnLateUpdate() {
    // A new size can lay out the text differently, so the caret's rectangles no longer fit.
    if (isFocused && label && label->GetRectTransform()->Size() != placedSize)
        ShowCaret();
    if (isUnderPointer && IsInteractable())
        MouseCursor::Show(CursorShape::Text);
}

void TextField::OnPointerDown(PointerEvent &event) {
    // Read before the base class handles the press, which may give the field the focus. The press
    // that brings the focus thus counts as a first click and does not extend a selection.
    const bool wasFocused = isFocused;
    Selectable::OnPointerDown(event);
    if (!isFocused || event.button != PointerButton::Left)
        return;
    const float now = FrameTime::UnscaledSinceStart();
    const bool goesOn = wasFocused && now - lastClick < 0.4f && Math::Distance(event.position, lastClickPosition) < 8;
    clicks = goesOn ? clicks + 1 : 1;
    lastClick = now;
    lastClickPosition = event.position;
    const size_t place = PlaceAt(event);
    // One click places the caret, or extends the selection with Shift; two select a word, and more
    // select everything. In a password, two already select everything.
    if (clicks == 1)
        return MoveCaret(place, wasFocused && IsEitherHeld(KeyCode::LeftShift, KeyCode::RightShift));
    if (clicks > 2 || contentType == TextFieldContent::Password)
        return SelectAll();
    size_t from = place, to = place;
    while (from > 0 && IsInWord(text, Before(from)))
        from = Before(from);
    while (to < text.size() && IsInWord(text, to))
        to = After(to);
    // With no word on either side, the single character behind the place is selected.
    Select(from, from == to ? After(to) : to);
}

// The drag begins at once, so that even a few letters can be selected.
void TextField::OnPotentialDrag(PointerEvent &event) {
    event.isDragging = isFocused && event.button == PointerButton::Left;
}

void TextField::OnDrag(PointerEvent &event) {
    if (isFocused && event.button == PointerButton::Left)
        MoveCaret(PlaceAt(event), true);
}

// --- Appearance ---

size_t TextField::ToShown(size_t place) const {
    if (contentType != TextFieldContent::Password)
        return place;
    // The mark takes 3 bytes in UTF-8, so in a password "é1" place 2, behind one character, is
    // shown at 3.
    return ToUtf32(std::string_view(text).substr(0, place)).size() * passwordMark.size();
}

size_t TextField::FromShown(size_t place) const {
    if (contentType != TextFieldContent::Password)
        return std::min(place, text.size());
    size_t real = 0;
    // The way back: shown place 6 is two marks, so it steps over two characters of the real text,
    // however many bytes each has.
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
        // Made when the field first has the focus. As a child of the label, the caret moves along
        // when KeepCaretInView shifts the text, and it must not catch presses meant for the field.
        caretGraphic = SceneObject::New("Caret", label->GetTransform())->AddComponent<TextCaret>();
        caretGraphic->SetRaycastTarget(false);
        caretGraphic->GetRectTransform()->Stretch();
    }
    if (!caretGraphic)
        return;
    caretGraphic->SetEnabled(isFocused);
    const size_t from = std::min(caret, anchor), to = std::max(caret, anchor);
    // A selection colour with no alpha stands for the label's own colour, made faint.
    const Color selection = selectionColor.a > 0 ? selectionColor : label->Color().WithAlpha(0.3f);
    caretGraphic->SetColor(from == to ? label->Color() : selection);
    caretGraphic->Show(label->LaidOut(), ToShown(from), ToShown(to), caretWidth);
    // Blinking starts over, so the caret is visible right after each move or edit.
    blinkTime = 0;
    placedSize = label->GetRectTransform()->Size();
    KeepCaretInView();
}

void TextField::BlinkCaret() {
    if (!caretGraphic)
        return;
    // Each round lasts 1.1 seconds, with the caret shown for the first 0.6. A selection does not
    // blink. Unscaled time keeps this going when the game's time is slowed or stopped.
    blinkTime = std::fmod(blinkTime + FrameTime::UnscaledDelta(), 1.1f);
    caretGraphic->SetTint(blinkTime < 0.6f || caret != anchor ? Color::White : Color::Clear);
}

// Moves text that is too long so that the caret stays inside and the text fills the room as far as it can.
void TextField::KeepCaretInView() {
    RectTransform &rect = *label->GetRectTransform();
    const RectTransform *window = rect.ParentRect();
    if (!window)
        return;
    const TextLayout &layout = label->LaidOut();
    const Vector2 origin = rect.LocalPosition().XY();
    if (isMultiline) {
        if (layout.Lines().empty())
            return;
        const float top = window->Rect().YMax(), bottom = window->Rect().y;
        const Rect at = layout.CaretAt(ToShown(caret));
        // How far the caret's line sticks out of the window: positive above the top, negative
        // below the bottom. The two values after it say how much text would lie above the window,
        // and how much room below the last line, once that is corrected.
        const float beyond = std::max(origin.y + at.YMax() - top, 0.0f) + std::min(origin.y + at.y - bottom, 0.0f);
        const float hidden = origin.y + layout.Lines().front().area.YMax() - top - beyond;
        const float free = origin.y + layout.Lines().back().area.y - bottom - beyond;
        const float back = std::max(std::min(hidden, free), 0.0f);
        rect.SetAnchoredPosition(rect.AnchoredPosition() - Vector2(0, back + beyond));
        return;
    }
    const auto placeOf = [&](size_t place) { return origin.x + layout.CaretAt(place).x; };
    const float left = window->Rect().x, right = window->Rect().XMax() - caretWidth, x = placeOf(ToShown(caret));
    // With a window from 0 to 100 and the caret at 150, this is 50, and the text moves left by 50.
    const float beyond = std::max(x - right, 0.0f) + std::min(x - left, 0.0f);
    const float hidden = left - placeOf(0) + beyond, free = right - placeOf(ToShown(text.size())) + beyond;
    // Closes a gap that erasing leaves at the end, but only as far as text is hidden at the start:
    // if text starting at -50 now ends at 70, then 50 is hidden and 30 is free, so it moves right
    // by 30.
    const float back = std::max(std::min(hidden, free), 0.0f);
    rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector2(back - beyond, 0));
}

void TextField::OnEnabled() {
    Selectable::OnEnabled();
    Show();
}

void TextField::OnDisabled() {
    // Ends the edit while the field is being switched off, so that its listeners still hear of it.
    if (isFocused)
        OnDeselect();
    Selectable::OnDisabled();
}

void TextField::OnFieldsChanged() {
    Selectable::OnFieldsChanged();
    Show();
}

}
