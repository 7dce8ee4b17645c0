/*
 * Fills lists of labels with translated texts, and fills them again when the locale changes. In
 * the translators built on AbstractLabelTranslator, creation, binding and a locale change all lead
 * to SetTranslationPairs, where each subclass decides which pairs to translate and how to build
 * their texts. Unbind empties the labels of all pairs, whichever of them were translated.
 * NonBindableLabelTextTextTranslator does the same work without the binding steps, so its labels
 * are only emptied by a call of RemoveText.
 */
#include "Game/UI/Text/LabelTranslators.h"

#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/UI/Text/TranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Leaves the label as it is if the key is empty, since SetKey then does nothing.
static void TranslateLabel(const TranslationPair &pair) {
    LabelTextUtility::SetKey(pair.LabelText, pair.TranslationKey);
}

// Sets the text on the label itself, because LabelTextUtility::SetText ignores empty texts and
// would leave the old one.
static void EmptyLabel(const TranslationPair &pair) {
    if (pair.LabelText)
        pair.LabelText->SetText({});
}

// Translates at once, since other components may use a label's text as a format.
template <typename Pair>
void AbstractLabelTranslator<Pair>::OnCreated() {
    AbstractBindableComponent::OnCreated();
    Bind();
    // Later changes of the locale go straight to SetTranslationPairs, not through Bind.
    TranslationService::WhenLocaleChanges(Delegate(this, &AbstractLabelTranslator::OnLocaleChanged));
}

template <typename Pair>
void AbstractLabelTranslator<Pair>::Unbind() {
    std::ranges::for_each(translationPairs, EmptyLabel);
}

template <typename Pair>
void AbstractLabelTranslator<Pair>::Describe(TypeDescription<AbstractLabelTranslator> type) {
    type.template Base<AbstractBindableComponent>().template Field<&AbstractLabelTranslator::translationPairs>(
        "translationPairs");
}

// The template's methods are defined in this source file, so each pair type that a translator uses
// has to be instantiated here. A translator with a new pair type needs another line, or it won't
// link.
template class AbstractLabelTranslator<TranslationPair>;
template class AbstractLabelTranslator<DynamicTranslationPair>;
template class AbstractLabelTranslator<DynamicTranslationPairWithValidator>;

void LabelTextTextTranslator::SetTranslationPairs() { std::ranges::for_each(translationPairs, TranslateLabel); }

void LabelTextTextTranslatorWithValidator::SetTranslationPairs() {
    // Stops at the end of the shorter list: with three pairs and two validators, the third label
    // is never translated. A null validator also blocks its label, whereas in
    // DynamicLabelTextTextTranslatorWithValidator it lets the label through. Blocked labels keep
    // their current text.
    for (size_t i = 0; i < translationPairs.size() && i < validator.size(); ++i)
        if (validator[i] && validator[i]->IsValid())
            TranslateLabel(translationPairs[i]);
}

void LabelTextEnglishOnly::SetTranslationPairs() {
    // Checked again at each locale change, so switching away from the default language empties the
    // labels and switching back fills them.
    if (ServiceRef<TranslationService>()->CurrentLocale() == TranslationService::DEFAULT_LANGUAGE)
        LabelTextTextTranslator::SetTranslationPairs();
    else
        Unbind();
}

// Translates dynamicKey first and passes the result as the argument for the text of
// TranslationKey. If that text is "Play" and a placeholder, and dynamicKey means "Chess", the
// label shows "Play Chess". A pair that lacks either key is skipped and its label keeps its text.
void DynamicLabelTextTextTranslator::SetTranslationPairs() {
    const auto texts = Services::Translation();
    for (const DynamicTranslationPair &pair : translationPairs)
        if (!pair.TranslationKey.empty() && !pair.dynamicKey.empty())
            LabelTextUtility::SetText(pair.LabelText,
                                      texts->Translate(pair.TranslationKey, texts->Translate(pair.dynamicKey)));
}

void DynamicLabelTextTextTranslatorWithValidator::SetTranslationPairs() {
    for (const DynamicTranslationPairWithValidator &pair : translationPairs) {
        // Skipping doesn't empty the label. A validator that turns invalid later leaves the last
        // text in place until Unbind.
        if (pair.validator && !pair.validator->IsValid())
            continue;
        // The order of the entries is kept, so the first entry of dynamicKey becomes the first
        // argument.
        const std::vector<FormatArgument> arguments(pair.dynamicKey.begin(), pair.dynamicKey.end());
        // Without arguments, the pair is handled like a plain one, which also covers an empty
        // TranslationKey.
        if (arguments.empty())
            TranslateLabel(pair);
        else
            LabelTextUtility::SetText(pair.LabelText,
                                      Services::Translation()->TranslateWith(pair.TranslationKey, arguments));
    }
}

// Fills the labels right away, since no Bind will do it later. SetText is also the handler for
// locale changes.
void NonBindableLabelTextTextTranslator::OnCreated() {
    TranslationService::WhenLocaleChanges(Delegate(this, &NonBindableLabelTextTextTranslator::SetText));
    SetText();
}

void NonBindableLabelTextTextTranslator::SetText() { std::ranges::for_each(translationPairs, TranslateLabel); }
// The labels stay empty only until SetText runs again, which a locale change causes too.
void NonBindableLabelTextTextTranslator::RemoveText() { std::ranges::for_each(translationPairs, EmptyLabel); }

void TranslationPair::Describe(TypeDescription<TranslationPair> type) {
    type.Fields<&TranslationPair::TranslationKey, &TranslationPair::LabelText>();
}
void DynamicTranslationPair::Describe(TypeDescription<DynamicTranslationPair> type) {
    type.Base<TranslationPair>().Fields<&DynamicTranslationPair::dynamicKey>();
}
void DynamicTranslationPairWithValidator::Describe(TypeDescription<DynamicTranslationPairWithValidator> type) {
    type.Base<TranslationPair>()
        .Fields<&DynamicTranslationPairWithValidator::dynamicKey, &DynamicTranslationPairWithValidator::validator>();
}
void LabelTextTextTranslator::Describe(TypeDescription<LabelTextTextTranslator> type) {
    type.Base<AbstractLabelTranslator>();
}
// The validators are a field of their own beside the inherited pairs, matched by index alone.
// Inserting or removing a pair means doing the same in this list.
void LabelTextTextTranslatorWithValidator::Describe(TypeDescription<LabelTextTextTranslatorWithValidator> type) {
    type.Base<LabelTextTextTranslator>().Fields<&LabelTextTextTranslatorWithValidator::validator>();
}
void LabelTextEnglishOnly::Describe(TypeDescription<LabelTextEnglishOnly> type) {
    type.Base<LabelTextTextTranslator>();
}
void DynamicLabelTextTextTranslator::Describe(TypeDescription<DynamicLabelTextTextTranslator> type) {
    type.Base<AbstractLabelTranslator>();
}
void DynamicLabelTextTextTranslatorWithValidator::Describe(
    TypeDescription<DynamicLabelTextTextTranslatorWithValidator> type) {
    type.Base<AbstractLabelTranslator>();
}
void NonBindableLabelTextTextTranslator::Describe(TypeDescription<NonBindableLabelTextTextTranslator> type) {
    type.Base<Component>()
        .Fields<&NonBindableLabelTextTextTranslator::translationPairs>()
        .Methods<&NonBindableLabelTextTextTranslator::SetText, &NonBindableLabelTextTextTranslator::RemoveText>();
}
// The registered names are separate strings, so renaming a class doesn't change them. The abstract
// base isn't registered here.
DESCRIBED_TYPE(LabelTextTextTranslator, "Tarrowby.UI.Components.LabelTextTextTranslator")
DESCRIBED_TYPE(LabelTextTextTranslatorWithValidator, "Tarrowby.UI.Components.LabelTextTextTranslatorWithValidator")
DESCRIBED_TYPE(LabelTextEnglishOnly, "Tarrowby.UI.Components.LabelTextEnglishOnly")
DESCRIBED_TYPE(DynamicLabelTextTextTranslator, "Tarrowby.UI.Components.DynamicLabelTextTextTranslator")
DESCRIBED_TYPE(DynamicLabelTextTextTranslatorWithValidator,
               "Tarrowby.UI.Components.DynamicLabelTextTextTranslatorWithValidator")
DESCRIBED_TYPE(NonBindableLabelTextTextTranslator, "Tarrowby.UI.Components.NonBindableLabelTextTextTranslator")

}
