/*
 * Fills one row of the tier list from a TierData item that BattlePassUIController builds.
 * SetupWithData hands each track's reward to its cell, then ShowProgress draws the row's part of
 * the line from the pass's current tier, and Wear applies the theme that the theme service
 * delivers. The list index doubles as the tier number, so rows must come in tier order with none
 * left out. Rows are pooled and used again, so a setup has to write the hidden states as well as
 * the shown ones.
 */
#include "Game/LiveEvents/IslandPass/BattlePassElement.h"
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/LiveEvents/IslandPass/BattlePassPopup.h"
#include "Game/LiveEvents/IslandPass/BattlePassUIController.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/StoreThemeData.h"
#include "Game/UI/Lists/ScrollObject.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The row of one tier: its rewards on the free and on the paid track, and the player's progress on the line between
// them.
class BattlePassTierElement final : public ScrollObjectV2 {
    using Self = BattlePassTierElement;

public:
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override {
        ScrollObjectV2::ResetOnGettingPooled();
        regularTier->ResetTier();
        premiumTier->ResetTier();
    }

    static void Describe(TypeDescription<Self> type);

private:
    using TierData = BattlePassUIController::TierData;

    static void SetupTierUI(BattlePassElement &cell, const std::shared_ptr<ITrackTier> &tier, const TierData &row,
                            int32_t track, int32_t number);
    void ShowProgress(const BattlePassMainQuestModel &pass, int32_t number) const;
    void SetPip(bool on) const;
    void Wear(PastryPassThemeData *theme) const;

    std::vector<Ref<Label>> tierNumber;
    Ref<BattlePassElement> regularTier, premiumTier;
    // Shown for the tier that the player is working towards.
    Ref<Image> tierBackground;
    Ref<SceneObject> pipOn;
    Ref<Image> pipOff;
    // Shown in the first row, which has no number.
    Ref<SceneObject> starImage;
    Ref<Image> progressFill;

    // The looks without a theme.
    Color tierBackgroundColor_default = Color::White;
    Ref<Sprite> pipOffSprite_default;
    Color pipOffColor_default = Color::White;
};

void BattlePassTierElement::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
    const auto *row = dynamic_cast<const TierData *>(item.get());
    // Without a valid pass only the base class is set up, and the rest of the row is not touched
    // here.
    if (!row || !row->QuestModel || !row->QuestModel->IsQuestValid())
        return;
    SetupTierUI(*regularTier, row->RegularReward, *row, BattlePassMainQuestModel::REGULAR_TRACK_INDEX, itemIndex);
    SetupTierUI(*premiumTier, row->PremiumReward, *row, BattlePassMainQuestModel::DELUXE_TRACK_INDEX, itemIndex);
    ShowProgress(*row->QuestModel, itemIndex);
    starImage->SetActive(itemIndex == 0);
    for (const Ref<Label> &number : tierNumber)
        number->SetText(itemIndex > 0 ? ToText(itemIndex) : "");
    // Without the service Wear isn't called, and the row keeps its present look.
    if (const ServiceRef<IThemeService> themes; themes)
        themes->LoadThemeDataContainer(Delegate(this, &Self::Wear));
}

// The reward is null where the track skips this tier. The cell is still set up then, but its claim
// button isn't registered with the popup.
void BattlePassTierElement::SetupTierUI(BattlePassElement &cell, const std::shared_ptr<ITrackTier> &tier,
                                        const TierData &row, int32_t track, int32_t number) {
    cell.SetupUI(tier, row.QuestModel.Get(), track, number);
    if (tier && row.Popup)
        row.Popup->ManualRegisterButtonForTracking(*cell.ClaimButton());
}

// With tier 4 reached and 3 of 8 items towards the next, rows up to 4 are full with the pip on,
// row 5 is highlighted and filled to 0.375, and later rows are empty. The check on the goal keeps
// a zero out of the division.
void BattlePassTierElement::ShowProgress(const BattlePassMainQuestModel &pass, int32_t number) const {
    const auto [tier, progress, goal] = pass.GetCurrentTier(true);
    tierBackground->Host()->SetActive(number == tier + 1);
    SetPip(tier >= number);
    progressFill->SetFillAmount(number <= tier                   ? 1
                                : number == tier + 1 && goal > 0 ? float(progress) / float(goal)
                                                                 : 0);
}
// Exactly one of the two pip objects is active after this.
void BattlePassTierElement::SetPip(bool on) const {
    pipOn->SetActive(on);
    pipOff->Host()->SetActive(!on);
}

// Without a theme the material is cleared and the sprite and colours go back to their defaults,
// since a reused row would otherwise keep parts of a theme it wore before.
void BattlePassTierElement::Wear(PastryPassThemeData *theme) const {
    tierBackground->SetColor(theme ? theme->barHighlight : tierBackgroundColor_default);
    pipOff->SetSharedMaterial(theme ? theme->pipOffMaterial.Get() : nullptr);
    pipOff->SetSprite(theme ? theme->pipOffSprite.Get() : pipOffSprite_default.Get());
    pipOff->SetColor(theme ? theme->pipOffColor : pipOffColor_default);
}

void BattlePassTierElement::Describe(TypeDescription<Self> type) {
    type.Base<ScrollObjectV2>()
        .Fields<&Self::tierNumber, &Self::regularTier, &Self::premiumTier, &Self::tierBackground, &Self::pipOn,
                &Self::pipOff, &Self::starImage, &Self::progressFill, &Self::tierBackgroundColor_default,
                &Self::pipOffSprite_default, &Self::pipOffColor_default>();
}
DESCRIBED_TYPE(BattlePassTierElement, "Tarrowby.BattlePassTierElement")

}
