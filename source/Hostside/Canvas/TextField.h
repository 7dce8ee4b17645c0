#pragma once

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Window/KeyRepeat.h"

#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

class Label;
class TextCaret;

// What the player may type. With Custom, a filter is asked about each character.
enum class TextFieldContent { Standard, Integer, Decimal, Alphanumeric, Password, Custom };

// Text that the player types. Its label moves inside its parent, so that the caret is always seen. The placeholder is
// seen while there is no text.
//
// The usual keys work: arrows, Home and End, also with Control and Shift; Control with A, X, C, V, Z and Y. A double
// click selects a word, a triple click everything.
class TextField : public Selectable, public IPointerClickHandler, public IDragHandler {
public:
    Signal<TextField, const std::string &> ValueChanged;
    // Raised when the player is done: by the enter key, or by turning to something else.
    Signal<TextField, const std::string &> EditEnded;
    // Raised only by the enter key.
    Signal<TextField, const std::string &> Submitted;

    const std::string &Text() const { return text; }
    void SetText(std::string_view newText) { Set(newText, true); }
    void SetTextWithoutNotify(std::string_view newText) { Set(newText, false); }

    TextFieldContent ContentType() const { return contentType; }
    void SetContentType(TextFieldContent type);
    // Gets the text before the change, the number of characters before the new one, and the new character. Returns the
    // character to insert, or 0 for none. SetCharacterFilter also sets the content type to Custom.
    using CharacterFilter = Delegate<char32_t(const std::string &text, int32_t index, char32_t added)>;
    void SetCharacterFilter(CharacterFilter newFilter);
    // 0 allows any number of characters.
    int CharacterLimit() const { return characterLimit; }
    void SetCharacterLimit(int limit);
    bool IsMultiline() const { return isMultiline; }
    void SetMultiline(bool is) { isMultiline = is; }
    bool IsReadOnly() const { return isReadOnly; }
    void SetReadOnly(bool is) { isReadOnly = is; }

    bool IsFocused() const { return isFocused; }
    // The field that has the keyboard, or null.
    static TextField *Focused();
    // Gives the field the keyboard, with all text selected.
    void Activate();
    void Deactivate();
    void SelectAll();
    // Both are byte positions in the text. What lies between them is selected.
    size_t CaretPosition() const { return caret; }
    size_t SelectionAnchor() const { return anchor; }
    void Select(size_t from, size_t to);
    bool HasSelection() const { return caret != anchor; }
    void SetSelectionColor(const Color &color) { selectionColor = color; }
    // Each does the same as its keyboard shortcut.
    void Copy() const;
    void Cut();
    void Paste();
    // Raises the events as if the player had just finished the text.
    void EndEdit();
    // Gives up the keyboard, and drops the text that has been typed since the field got it.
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
    // Edits of the same kind are undone together.
    enum class Edit { None, Typing, Erasing, Other };
    struct Moment {
        std::string text;
        size_t caret = 0;
    };

    void Set(std::string_view newText, bool notifies);
    // Replaces the selection with the typed text, as far as that is allowed.
    void Type(std::string_view typed, Edit kind = Edit::Typing);
    void Erase(size_t from, size_t to);
    void OnEdited();
    void Remember(Edit kind);
    // Undoes or redoes: goes back to the last moment in `from`, and adds the current one to `to`.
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
    // Convert between positions in the text and in the shown text, which has one mark for each character of a password.
    size_t ToShown(size_t place) const;
    size_t FromShown(size_t place) const;

    std::string text;
    Ref<Label> label;
    Ref<Graphic> placeholder;
    TextFieldContent contentType = TextFieldContent::Standard;
    int characterLimit = 0;
    bool isMultiline = false;
    bool isReadOnly = false;
    // Whether the escape key brings back the text that the field had when it got the keyboard.
    bool revertsOnEscape = false;
    float caretWidth = 3;
    // The colour behind selected text. If it isn't set, the text's own colour is used, with an alpha of 0.3.
    Color selectionColor;
    CharacterFilter filter;
    EventList onValueChanged;
    EventList onEndEdit;

    bool isFocused = false;
    // Byte positions in the text. What lies between them is selected.
    size_t caret = 0;
    size_t anchor = 0;
    Ref<TextCaret> caretGraphic;
    KeyRepeat keys;
    float blinkTime = 0;
    // The size of the label when the caret was placed. If the size changes, the caret is placed again.
    Vector2 placedSize;

    // The text when the field got the keyboard.
    std::string textBefore;
    std::vector<Moment> past;
    std::vector<Moment> undone;
    Edit lastEdit = Edit::None;
    bool isUnderPointer = false;
    // The number of quick clicks at one position.
    int clicks = 0;
    float lastClick = 0;
    Vector2 lastClickPosition;
};

}

using namespace Hostside;
