#pragma once

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Window/KeyRepeat.h"

#include <string>
#include <string_view>

namespace Hostside {

class Label;
class TextCaret;

enum class TextFieldContent { Standard, Integer, Decimal, Alphanumeric, Password };

// Text that the player types. A label shows it, and moves inside its parent so that the caret is always seen. The
// placeholder is seen while there is no text.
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
    // 0 is any number of characters.
    int CharacterLimit() const { return characterLimit; }
    void SetCharacterLimit(int limit);
    bool IsMultiline() const { return isMultiline; }
    void SetMultiline(bool is) { isMultiline = is; }
    bool IsReadOnly() const { return isReadOnly; }
    void SetReadOnly(bool is) { isReadOnly = is; }

    // It has the keyboard.
    bool IsFocused() const { return isFocused; }
    // Takes the keyboard, with all text selected.
    void Activate();
    void Deactivate();
    void SelectAll();
    // Tells of the text as if the player had just finished it.
    void EndEdit();

    void OnSelect() override;
    void OnDeselect() override;
    void OnUpdateSelected() override;
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerClick(PointerEvent &) override {}
    void OnDrag(PointerEvent &event) override;
    void OnFieldsChanged() override;

    static void Describe(TypeDescription<TextField> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Set(std::string_view newText, bool notifies);
    // Takes the place of what is selected, as far as it is allowed.
    void Type(std::string_view typed);
    void Erase(size_t from, size_t to);
    void OnEdited();
    std::string Allowed(std::string_view typed, std::string_view before, std::string_view after) const;

    void HandleKeys();
    void HandleClipboard();
    void MoveCaret(size_t place, bool selects);
    size_t Before(size_t place) const;
    size_t After(size_t place) const;
    size_t OneLine(size_t place, float direction) const;
    size_t PlaceAt(const PointerEvent &event) const;

    void Show();
    void ShowCaret();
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
    EventList onValueChanged;
    EventList onEndEdit;

    bool isFocused = false;
    // Places in the text; what lies between them is selected.
    size_t caret = 0;
    size_t anchor = 0;
    Ref<TextCaret> caretGraphic;
    KeyRepeat keys;
};

}

using namespace Hostside;
