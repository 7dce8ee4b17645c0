#pragma once

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Window/KeyRepeat.h"

#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

class Label;
class TextCaret;

// Custom ones ask a filter about each character.
enum class TextFieldContent { Standard, Integer, Decimal, Alphanumeric, Password, Custom };

// Text that the player types. A label shows it, and moves inside its parent so that the caret is always seen. The
// placeholder is seen while there is no text.
//
// The keyboard does what it does on any desktop: the arrows, with Control by words and with Shift selecting; Home and
// End; Control with A, X, C, V, Z and Y. A double click takes a word, a third one all.
class TextField : public Selectable, public IPointerClickHandler, public IDragHandler {
public:
    Signal<TextField, const std::string &> ValueChanged;
    // The player is done: by the enter key, or by turning to something else.
    Signal<TextField, const std::string &> EditEnded;
    // Only by the enter key.
    Signal<TextField, const std::string &> Submitted;

    const std::string &Text() const { return text; }
    void SetText(std::string_view newText) { Set(newText, true); }
    void SetTextWithoutNotify(std::string_view newText) { Set(newText, false); }

    TextFieldContent ContentType() const { return contentType; }
    void SetContentType(TextFieldContent type);
    // Gets the text before the change, the number of characters before the new one, and that one. It answers with what
    // is taken instead; 0 takes none. Setting one makes the content custom.
    using CharacterFilter = Delegate<char32_t(const std::string &text, int32_t index, char32_t added)>;
    void SetCharacterFilter(CharacterFilter newFilter);
    // 0 is any number of characters.
    int CharacterLimit() const { return characterLimit; }
    void SetCharacterLimit(int limit);
    bool IsMultiline() const { return isMultiline; }
    void SetMultiline(bool is) { isMultiline = is; }
    bool IsReadOnly() const { return isReadOnly; }
    void SetReadOnly(bool is) { isReadOnly = is; }

    // It has the keyboard.
    bool IsFocused() const { return isFocused; }
    // The one that has it, or none.
    static TextField *Focused();
    // Takes the keyboard, with all text selected.
    void Activate();
    void Deactivate();
    void SelectAll();
    // Both in bytes of the text. What lies between them is selected.
    size_t CaretPosition() const { return caret; }
    size_t SelectionAnchor() const { return anchor; }
    void Select(size_t from, size_t to);
    bool HasSelection() const { return caret != anchor; }
    void SetSelectionColor(const Color &color) { selectionColor = color; }
    // As the keys for them do.
    void Copy() const;
    void Cut();
    void Paste();
    // Tells of the text as if the player had just finished it.
    void EndEdit();
    // Gives up the keyboard, and the text that has been typed since it came.
    void Revert();

    void OnSelect() override;
    void OnDeselect() override;
    void OnUpdateSelected() override;
    void OnPointerEnter(PointerEvent &event) override;
    void OnPointerExit(PointerEvent &event) override;
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerClick(PointerEvent &) override {}
    void OnPotentialDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnFieldsChanged() override;

    static void Describe(TypeDescription<TextField> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    void OnLateUpdate() override;

private:
    // What can be undone together.
    enum class Edit { None, Typing, Erasing, Other };
    struct Moment {
        std::string text;
        size_t caret = 0;
    };

    void Set(std::string_view newText, bool notifies);
    // Takes the place of what is selected, as far as it is allowed.
    void Type(std::string_view typed, Edit kind = Edit::Typing);
    void Erase(size_t from, size_t to);
    void OnEdited();
    void Remember(Edit kind);
    // Between two histories: back or forth.
    void Recall(std::vector<Moment> &from, std::vector<Moment> &to);
    std::string Allowed(std::string_view typed, std::string_view before, std::string_view after) const;

    void HandleKeys();
    void HandleArrows(bool byWords, bool selects);
    void HandleControl();
    void HandleEnd();
    void MoveCaret(size_t place, bool selects);
    size_t Before(size_t place) const;
    size_t After(size_t place) const;
    size_t WordBefore(size_t place) const;
    size_t WordAfter(size_t place) const;
    size_t LineEnd(size_t place, bool isAtStart) const;
    size_t OneLine(size_t place, float direction) const;
    size_t PlaceAt(const PointerEvent &event) const;

    void Show();
    void ShowCaret();
    void BlinkCaret();
    void KeepCaretInView();
    // Passwords are shown as one mark for each character, so places differ.
    size_t ToShown(size_t place) const;
    size_t FromShown(size_t place) const;

    std::string text;
    Ref<Label> label;
    Ref<Graphic> placeholder;
    TextFieldContent contentType = TextFieldContent::Standard;
    int characterLimit = 0;
    bool isMultiline = false;
    bool isReadOnly = false;
    // The escape key brings back the text that it had when it got the keyboard.
    bool revertsOnEscape = false;
    float caretWidth = 3;
    // Behind the text; without one it is that of the text, lighter.
    Color selectionColor;
    CharacterFilter filter;
    EventList onValueChanged;
    EventList onEndEdit;

    bool isFocused = false;
    // Places in the text; what lies between them is selected.
    size_t caret = 0;
    size_t anchor = 0;
    Ref<TextCaret> caretGraphic;
    KeyRepeat keys;
    float blinkTime = 0;
    // Of the label when the caret was placed.
    Vector2 placedSize;

    // When the keyboard came.
    std::string textBefore;
    std::vector<Moment> past;
    std::vector<Moment> undone;
    Edit lastEdit = Edit::None;
    bool isUnderPointer = false;
    // Clicks at one place, one soon after the other.
    int clicks = 0;
    float lastClick = 0;
    Vector2 lastClickPosition;
};

}

using namespace Hostside;
