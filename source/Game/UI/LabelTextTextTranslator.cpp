/*
 * Sets the texts of labels when the component is created: each configured key is looked up in the
 * translation service, and the result goes to the label paired with it.
 */
#include "Game/UI/LabelTextTextTranslator.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void LabelTextTextTranslator::OnCreated() {
    AbstractBindableComponent::OnCreated();
    Bind();
}

void LabelTextTextTranslator::Bind() {
    // Nothing is cached, so a further call to Bind looks up each key again and replaces what the
    // label shows by then.
    for (const TranslationPair &pair : translationPairs)
        pair.LabelText->SetText(Norvex::Services::Translation()->Translate(pair.TranslationKey));
}

void LabelTextTextTranslator::TranslationPair::Describe(TypeDescription<TranslationPair> type) {
    type.Field<&TranslationPair::TranslationKey>("TranslationKey").Field<&TranslationPair::LabelText>("LabelText");
}
void LabelTextTextTranslator::Describe(TypeDescription<LabelTextTextTranslator> type) {
    type.Base<AbstractBindableComponent>().Field<&LabelTextTextTranslator::translationPairs>("translationPairs");
}
DESCRIBED_TYPE(LabelTextTextTranslator, "Tarrowby.UI.Components.LabelTextTextTranslator")

}
