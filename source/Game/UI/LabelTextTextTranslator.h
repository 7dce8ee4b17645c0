#pragma once

#include "Engine/UI/Binding/BindableComponents.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Gives the labels of a screen their texts in the player's language.
class LabelTextTextTranslator final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<LabelTextTextTranslator> type);

protected:
    // At once: others may use the text as a format.
    void OnCreated() override;

private:
    struct TranslationPair {
        std::string TranslationKey;
        Ref<Label> LabelText;
        static void Describe(TypeDescription<TranslationPair> type);
    };

    std::vector<TranslationPair> translationPairs;
};

}
