/*
 * Fills one entry of the benefits list with what a league tier brings. Initialize sets the names,
 * then puts the perks from the leagues' config and after them the rewards from the model into a
 * fixed set of lines, and last applies the tier's colour and font material. NumberOfPerk decides
 * whether a perk gets a line and with which number, and AddLine hands out the lines by counting up
 * linesTaken. Texts and icons come from the panel on the leagues' tab, so without a model, tab or
 * panel a line keeps the content it had.
 */
#include "Game/Leagues/Tab/LeaguesBenefitItem.h"

#include "Game/Configuration/LeaguesConfig.h"
#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/Tab/LeaguesBenefitsBindable.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// Returns the number that a line shows for a perk, or nothing if the perk has no effect. For a factor, that is the
// change in whole percent: 25 for both 1.25 and 0.75.
static std::optional<float> NumberOfPerk(int32_t tier, const std::string &name) {
    const auto *perk = Services::Config()->Get<LeaguesConfig>()->GetTierModifier(tier, name);
    const std::optional<float> value = perk ? TryConvert<float>(perk->value) : std::nullopt;
    // A null value counts as no perk, even if the conversion made a number of it.
    if (!value || perk->value.IsNull())
        return std::nullopt;
    // This perk is a count and not a factor: 5.7 gives 5, and anything below 1 gives no line.
    if (name == "maxHearts")
        return *value >= 1 ? std::optional(std::trunc(*value)) : std::nullopt;
    const float percent = *value * 100;
    // A factor of about 1 changes nothing. The margin catches products that rounding puts slightly
    // beside 100.
    if (percent >= 99.99f && percent < 100.01f)
        return std::nullopt;
    return std::trunc(std::abs(percent - 100));
}

void LeaguesBenefitItem::Initialize(const LeaguesModel *leaguesModel, const LeaguesBindable::TierInfo &itemData,
                                    int32_t tier) {
    if (tierName)
        tierName->SetText(itemData.tierName);
    if (tierRank)
        tierRank->SetText(itemData.tierRank);
    const LeaguesBindable *tab = leaguesModel ? leaguesModel->LeaguesBindable() : nullptr;
    const LeaguesBenefitsBindable *panel = tab ? tab->GetComponent<LeaguesBenefitsBindable>() : nullptr;
    const auto lookOf = [&](const std::string &key) { return panel ? panel->GetRewardData(key) : nullptr; };

    // Starts again at the first line, so that a second call overwrites the lines instead of adding
    // to them.
    linesTaken = 0;
    for (const std::string &name : tierModifiers)
        if (const std::optional<float> number = NumberOfPerk(tier, name))
            AddLine(lookOf(name), number);
    // A reward without a look gets no line, whereas a perk without one still takes its line above.
    if (const Norvex::RewardModels *rewards = leaguesModel ? leaguesModel->GetTierRewards(tier) : nullptr)
        for (const Norvex::RewardModel &reward : *rewards)
            if (const RewardData *look = lookOf(reward.Key))
                AddLine(look, float(reward.Quantity));
    if (linesTaken == 0)
        AddLine(lookOf("None"), std::nullopt);
    // Hides what is left over: with four containers and two lines taken, those at index 2 and 3
    // are switched off.
    for (size_t i = 0; i < benefitContainer.size(); ++i)
        benefitContainer[i]->SetActive(i < linesTaken);
    SetImageColor(itemData.tierColor);
    SetTextColor(itemData.tierFontMaterial.Get());
}

void LeaguesBenefitItem::AddLine(const RewardData *look, std::optional<float> number) {
    // When there are more benefits than lines, the rest is dropped.
    if (linesTaken >= benefitContainer.size())
        return;
    const size_t line = linesTaken++;
    if (!look)
        return;
    const auto texts = Services::Translation();
    benefitIcon[line]->SetSprite(look->backgroundSprite.Get());
    benefitDesc[line]->SetText(number ? texts->Translate(look->description, *number)
                                      : texts->Translate(look->description));
}

void LeaguesBenefitItem::SetImageColor(const Color &color) {
    for (const Ref<Graphic> &graphic : forImageColor)
        graphic->SetColor(color);
}
void LeaguesBenefitItem::SetTextColor(Material *mat) {
    for (const Ref<Label> &label : forTextColor)
        label->SetSharedMaterial(mat);
}

void LeaguesBenefitItem::LoadBenefitIcon(int32_t containerIndex, const std::string &key) {
    if (containerIndex >= 0 && containerIndex < std::ssize(benefitIcon))
        LoadSprite(key, benefitIcon[containerIndex].Get());
}
void LeaguesBenefitItem::LoadSprite(const std::string &key, Image *img) {
    if (!key.empty() && img)
        ImageExtensions::SafeSetSpriteFuture(img, Norvex::ServiceRef<ISpriteService>()->TryLoadSprite(key, true));
}

void LeaguesBenefitItem::RewardData::Describe(TypeDescription<RewardData> type) {
    type.Fields<&RewardData::key, &RewardData::description, &RewardData::backgroundSprite>();
}
void LeaguesBenefitItem::Describe(TypeDescription<LeaguesBenefitItem> type) {
    using Self = LeaguesBenefitItem;
    // linesTaken is left out, since Initialize sets it anew.
    type.Base<Component>()
        .Fields<&Self::tierName, &Self::tierRank, &Self::benefitContainer, &Self::benefitIcon, &Self::benefitDesc,
                &Self::forImageColor, &Self::forTextColor, &Self::tierModifiers>();
}
DESCRIBED_TYPE(LeaguesBenefitItem::RewardData, "Tarrowby.LeaguesBenefitItem.RewardData")
DESCRIBED_TYPE(LeaguesBenefitItem, "Tarrowby.LeaguesBenefitItem")

}
