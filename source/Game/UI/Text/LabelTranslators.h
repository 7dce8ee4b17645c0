#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Text/Label.h"

// Components that give several labels their texts in the player's language. One label with one key needs only the
// TextKey that the kit's text styles bring.
namespace Tarrowby {

struct TranslationPair {
    std::string TranslationKey;
    Ref<Label> LabelText;

    static void Describe(TypeDescription<TranslationPair> type);
};

// Translates when it is created, when it is bound and when the locale changes. Unbinding empties its labels.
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

// Only the labels whose validator holds, which is the one at the same place of its list.
class LabelTextTextTranslatorWithValidator final : public LabelTextTextTranslator {
public:
    static void Describe(TypeDescription<LabelTextTextTranslatorWithValidator> type);

protected:
    void SetTranslationPairs() override;

private:
    std::vector<Ref<Norvex::AssetValidator>> validator;
};

// Its labels are blank in all locales but the default one.
class LabelTextEnglishOnly final : public LabelTextTextTranslator {
public:
    static void Describe(TypeDescription<LabelTextEnglishOnly> type);

protected:
    void SetTranslationPairs() override;
};

// The text of the second key fills the place in that of the first.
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

// The places are filled with these as they stand. The validator may be left out.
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

// For labels that keep their texts whatever their screen does.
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
