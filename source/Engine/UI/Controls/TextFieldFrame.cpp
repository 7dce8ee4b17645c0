/*
 * Follows the text of a field: each change recounts the used characters and clears the error,
 * which ShowError can set again. Creation runs the same path once, so the frame starts with a
 * count and no error.
 */
#include "Engine/UI/Controls/TextFieldFrame.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

#include <algorithm>

namespace Norvex {

void TextFieldFrame::Describe(TypeDescription<TextFieldFrame> type) {
    type.Base<Component>()
        .Fields<&TextFieldFrame::field, &TextFieldFrame::count, &TextFieldFrame::error, &TextFieldFrame::errorRim>()
        .Methods<&TextFieldFrame::ShowError>();
}
DESCRIBED_TYPE(TextFieldFrame, "Norvex.TextFieldFrame")

void TextFieldFrame::OnCreated() {
    field->ValueChanged.Add(Delegate(this, &TextFieldFrame::OnTextChanged));
    OnTextChanged(field->Text());
}

void TextFieldFrame::OnTextChanged(const std::string &text) {
    // In UTF-8, the further bytes of a character have the form 10xxxxxx. Skipping them counts "é",
    // the bytes C3 A9, as one.
    const auto beginsCharacter = [](char byte) { return (byte & 0xC0) != 0x80; };
    const auto used = int32_t(std::ranges::count_if(text, beginsCharacter));
    if (count)
        count->SetText(field->CharacterLimit() > 0 ? Format("{0}/{1}", used, field->CharacterLimit()) : "");
    ShowError({});
}

void TextFieldFrame::ShowError(std::string key) {
    errorRim->SetActive(!key.empty());
    error->Host()->SetActive(!key.empty());
    // The key is moved last, since the lines above still read it.
    error->SetKey(std::move(key));
}

}
