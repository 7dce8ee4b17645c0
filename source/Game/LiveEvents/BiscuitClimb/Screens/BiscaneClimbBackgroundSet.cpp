/*
 * Picks the background for the climb's tier, tints its images and lays a seasonal theme over it.
 * Setup finds the tier in the model and hands its index to SetupAsTier, which can also be called
 * with a fixed index. SetupAsTier switches backgrounds and colours first and then passes Dress to
 * DressClimb, so a theme's colours replace the tier's. DressGoo and AddSeason swap the sprites,
 * and change nothing when the theme lacks the art.
 */
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbBackgroundSet.h"

#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"
#include "Game/Themes/EventThemeData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void BiscaneClimbBackgroundSet::Setup(IEventModel *const &eventModel) {
    // The cast gives null for another kind of event, and then the background stays as it was.
    auto *climb = dynamic_cast<IBiscaneClimbQuestModel *>(eventModel);
    const IBiscaneClimbSubQuestModel *tier = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
    if (climb && !tier)
        tier = climb->TryGetPreviouslyWonSubQuestModel();
    if (!tier)
        return;
    const bool isChampion = tier->SubQuestModelType() == BiscaneClimbSubQuestType::Champion;
    // The champions' tier takes the last background, whatever its own tier index says.
    SetupAsTier(isChampion ? GetChampTierIndex() : tier->CurrentTierIndex());
    if (biscaneClimbComponentDriver)
        biscaneClimbComponentDriver->SetupComponents(climb);
}

void BiscaneClimbBackgroundSet::SetupAsTier(int32_t tierIndex) {
    // At most one background stays active; an index outside the list, such as -1, hides them all.
    for (size_t i = 0; i < tierBackGrounds.size(); ++i)
        tierBackGrounds[i]->SetActive(int32_t(i) == tierIndex);
    for (const Ref<Graphic> &image : imageToTint)
        image->SetColor(biscaneClimbSharedAssets->GetTierColor(tierIndex));
    if (tierIndex != GetChampTierIndex())
        DressClimb(*this, [this](const BiscaneClimbThemeData &theme) { Dress(theme); });
}

// --- Seasonal theme ---

void BiscaneClimbBackgroundSet::Dress(const BiscaneClimbThemeData &theme) {
    // Hides the seasonal parents first, so that a tier without a seasonal sprite shows none.
    // AddSeason turns on those it can fill.
    for (const Ref<SceneObject> &parent :
         {tier1SeasonalThemedParentObj, tier2SeasonalThemedParentObj, tier3SeasonalThemedParentObj})
        if (parent)
            parent->SetActive(false);
    for (const Ref<Image> &image : {poolImage, rockEdgeImage})
        if (image)
            image->SetColor(theme.poolTintColor);
    // Replaces the tier colour that SetupAsTier set before.
    for (const Ref<Graphic> &image : imageToTint)
        image->SetColor(theme.poolTintColor);

    const auto second = [&] {
        if (!tier2SeasonalThemedImagesOnBg.empty())
            AddSeason(tier2SeasonalThemedParentObj.Get(), tier2SeasonalThemedImagesOnBg,
                      theme.Tier2seasonalBgSprite.Get());
    };
    const auto third = [&] {
        if (!tier3SeasonalThemedImagesOnBg.empty())
            AddSeason(tier3SeasonalThemedParentObj.Get(), tier3SeasonalThemedImagesOnBg,
                      theme.Tier3seasonalBgSprite.Get());
    };
    // Tier 2's seasonal images are dressed with or without goo, by the direct call below; a repeat
    // only binds the same sprite again. Tier 3's depend on a full set of goo sprites.
    DressGoo(tier2GooThemedImages, theme.tier2GooReplacements, second);
    AddSeason(tier1SeasonalThemedParentObj.Get(), tier1SeasonalThemedImagesOnBg, theme.Tier1seasonalBgSprite.Get());
    second();
    DressGoo(tier3GooThemedImages, theme.tier3GooReplacements, third);
}

void BiscaneClimbBackgroundSet::DressGoo(ThemedImages &images, const std::vector<Ref<Sprite>> &replacements,
                                         const Action &alsoDress) {
    // Sprites pair with images by index, so the counts must match: two sprites for three images
    // change nothing, and alsoDress isn't called either.
    if (replacements.empty() || replacements.size() != images.size())
        return;
    alsoDress();
    for (size_t i = 0; i < images.size(); ++i)
        images[i].BindSprite(replacements[i].Get());
}

void BiscaneClimbBackgroundSet::AddSeason(SceneObject *parent, ThemedImages &images, Sprite *season) {
    if (!season || !parent)
        return;
    parent->SetActive(true);
    for (ThemedImage &image : images)
        image.BindSprite(season);
}

void BiscaneClimbBackgroundSet::Describe(TypeDescription<BiscaneClimbBackgroundSet> type) {
    using Self = BiscaneClimbBackgroundSet;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::tierBackGrounds, &Self::biscaneClimbSharedAssets, &Self::imageToTint,
                &Self::biscaneClimbComponentDriver, &Self::poolImage, &Self::rockEdgeImage,
                &Self::tier1SeasonalThemedParentObj, &Self::tier1SeasonalThemedImagesOnBg, &Self::tier2GooThemedImages,
                &Self::tier2SeasonalThemedParentObj, &Self::tier2SeasonalThemedImagesOnBg, &Self::tier3GooThemedImages,
                &Self::tier3SeasonalThemedParentObj, &Self::tier3SeasonalThemedImagesOnBg>();
}
DESCRIBED_TYPE(BiscaneClimbBackgroundSet, "Tarrowby.BiscaneClimbBackgroundSet")

}
