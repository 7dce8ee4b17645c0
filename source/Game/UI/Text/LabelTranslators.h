#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Text/Label.h"

// Components that give several labels their texts in the player's language. A single label with one key only needs a
// TextKey, which the kit's text styles bring.
namespace Tarrowby {

struct TranslationPair {
    std::string TranslationKey;
    Ref<Label> LabelText;

    static void Describe(TypeDescription<TranslationPair> type);
};

// The base of translators. Translates its labels when it is created or bound, and when the locale changes. Unbinding
// empties the labels.
template <typename Pair>
class AbstractLabelTranslator : public Norvex::AbstractBindableComponent {
public:
    void Bind() override { SetTranslationPairs(); }
    void Unbind() override;

    static void Describe(TypeDescription<AbstractLabelTranslator> type);

protected:
    void OnCreated() override;
    virtual void SetTranslationPairs() = 0;

    std::vector<Pair> translationPairs;

private:
    void OnLocaleChanged() { SetTranslationPairs(); }
};

class LabelTextTextTranslator : public AbstractLabelTranslator<TranslationPair> {
public:
    static void Describe(TypeDescription<LabelTextTextTranslator> type);

protected:
    void SetTranslationPairs() override;
};

// Translates only labels whose validator allows it. The validators are in the order of the labels.
class LabelTextTextTranslatorWithValidator final : public LabelTextTextTranslator {
public:
    static void Describe(TypeDescription<LabelTextTextTranslatorWithValidator> type);

protected:
    void SetTranslationPairs() override;

private:
    std::vector<Ref<Norvex::AssetValidator>> validator;
};

// Leaves its labels empty in all locales except the default one.
class LabelTextEnglishOnly final : public LabelTextTextTranslator {
public:
    static void Describe(TypeDescription<LabelTextEnglishOnly> type);

protected:
    void SetTranslationPairs() override;
};

// The text of dynamicKey replaces the placeholder in the text of TranslationKey.
struct DynamicTranslationPair : TranslationPair {
    std::string dynamicKey;

    static void Describe(TypeDescription<DynamicTranslationPair> type);
};
class DynamicLabelTextTextTranslator final : public AbstractLabelTranslator<DynamicTranslationPair> {
public:
    static void Describe(TypeDescription<DynamicLabelTextTextTranslator> type);

protected:
    void SetTranslationPairs() override;
};

// The entries of dynamicKey replace the placeholders as they are, without being translated. The validator may be null.
struct DynamicTranslationPairWithValidator : TranslationPair {
    std::vector<std::string> dynamicKey;
    Ref<Norvex::AssetValidator> validator;

    static void Describe(TypeDescription<DynamicTranslationPairWithValidator> type);
};
class DynamicLabelTextTextTranslatorWithValidator final
    : public AbstractLabelTranslator<DynamicTranslationPairWithValidator> {
public:
    static void Describe(TypeDescription<DynamicLabelTextTextTranslatorWithValidator> type);

protected:
    void SetTranslationPairs() override;
};

// Like LabelTextTextTranslator, but doesn't empty its labels when the screen is hidden.
class NonBindableLabelTextTextTranslator final : public Component {
public:
    void SetText();
    void RemoveText();

    static void Describe(TypeDescription<NonBindableLabelTextTextTranslator> type);

protected:
    void OnCreated() override;

private:
    std::vector<TranslationPair> translationPairs;
};

}
