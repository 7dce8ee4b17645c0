/*
 * Translates a key and puts the text into the label beside it, on creation, on a new key and on a
 * locale change. It remembers the text it last set, to recognise its own work later.
 */
#include "Engine/UI/Text/TextKey.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Norvex {

void TextKey::Describe(TypeDescription<TextKey> type) {
    type.Base<Component>().Fields<&TextKey::key, &TextKey::argument>().Methods<&TextKey::SetKey>();
}
DESCRIBED_TYPE(TextKey, "Norvex.TextKey")

void TextKey::SetKey(std::string newKey) {
    key = std::move(newKey);
    Show();
}

void TextKey::OnCreated() {
    TranslationService::WhenLocaleChanges(Delegate(this, &TextKey::OnLocaleChanged));
    Show();
}

void TextKey::OnLocaleChanged() {
    // A label that no longer holds the remembered text belongs to other code and is left alone.
    if (const Label *label = GetComponent<Label>(); label && label->Text() == shown)
        Show();
}

void TextKey::Show() {
    Label *label = GetComponent<Label>();
    if (!label || key.empty())
        return;
    const auto texts = Services::Translation();
    // Without an argument, a {0} in the text is left in place.
    shown = argument.empty() ? texts->Translate(key) : texts->Translate(key, argument);
    label->SetText(shown);
}

}
