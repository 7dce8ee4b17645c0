/*
 * Runs the header of the pass's popup and its list of tiers. Setup must come first: it stores the
 * model that the other methods read, builds one row per tier, and hooks up the purchase handler
 * that Close removes again. After that OnSecond keeps the offer and the timer up to date, while
 * ShowPresentTier and ScrollToIndex move the list, with the tier number as the row index. The look
 * of the header depends on the theme, which arrives through a callback.
 */
#include "Game/LiveEvents/IslandPass/BattlePassUIController.h"

#include "Game/LiveEvents/AirshipChase/AirshipChaseAssets.h"
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/LiveEvents/IslandPass/BattlePassPopup.h"
#include "Game/LiveEvents/IslandPass/BattlePassProgressBar.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/StoreThemeData.h"
#include "Game/UI/Lists/ListView.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- The header and the list ---

void BattlePassUIController::Setup(BattlePassMainQuestModel &questModel) {
    model = &questModel;
    progressBar->Setup(questModel);
    SetUpScrollView();
    list->Show(CreateTierData());
    AddOnce(questModel.onPurchaseComplete, {this, &BattlePassUIController::OnPurchaseCompleted});

    ShowOffer();
    if (claimRewardTabTween)
        claimRewardTabTween->SetActive(false);
    if (questModel.IsCompleted() && !questModel.PassUnlocked())
        premiumButtonPulseAnimation->Play();
    // Without the service no callback would come, so the default title and image are set directly.
    if (const ServiceRef<IThemeService> themes; themes)
        themes->LoadThemeDataContainer(Delegate(this, &BattlePassUIController::ShowTheme));
    else
        ShowTheme(nullptr);
    UpdateAirshipPromo();
}

// Runs at setup and again in OnSecond, so the button, its backing and the ribbon follow IsForSale
// when it changes while the popup is open.
void BattlePassUIController::ShowOffer() const {
    const bool isForSale = ShouldShowActivateButton(*model);
    premiumUnlockButton->SetActive(isForSale);
    premiumBacking->SetActive(isForSale);
    premiumRibbonButton->SetInteractable(isForSale);
}
bool BattlePassUIController::ShouldShowActivateButton(const BattlePassMainQuestModel &pass) { return pass.IsForSale(); }

void BattlePassUIController::SetUpScrollView() {
    const bool hasBoth = model->TrackType() == BattlePassMainQuestModel::Both;
    freeRibbon->SetActive(hasBoth);
    premiumRibbon->SetActive(hasBoth);
    if (!hasBoth)
        ExpandScrollView();
}
// Lets the list cover the place of the hidden ribbons.
void BattlePassUIController::ExpandScrollView() const {
    scrollViewRectTransform->SetOffsetMax({scrollViewRectTransform->OffsetMax().x, 80});
}

std::vector<ListItem> BattlePassUIController::CreateTierData() {
    // The row type is the base enum value plus the track type, so the enum's row layouts must
    // follow each other in the order of the track types.
    const auto type = ScrollObjectTypeEnum(int32_t(ScrollObjectTypeEnum::BattlePassTier) + model->TrackType());
    // Returns the track's next tier if it has this number, otherwise null.
    const auto take = [](const IRewardTrack *track, size_t &next, int32_t tier) {
        // The cursor moves only on a match. For a track with tiers 0, 2 and 3, row 1 gets null and
        // the cursor waits at the entry for tier 2. Tiers must therefore rise without repeats: a
        // second entry for one tier would block the cursor and leave all later rows of that track
        // null.
        const bool has = track && next < track->Tracks().size() && track->Tracks()[next]->tier == tier;
        return has ? track->Tracks()[next++] : nullptr;
    };
    std::vector<ListItem> rows;
    size_t regular = 0, premium = 0;
    // Both ends count, so a highest tier of 30 gives 31 rows, with tier 0 as the first.
    for (int32_t tier = 0; tier <= model->MaxPossibleTier(); ++tier) {
        const auto row = std::make_shared<TierData>(type);
        row->QuestModel = model;
        row->Popup = popup;
        row->Controller = this;
        row->RegularReward = take(model->RegularRewardTrack(), regular, tier);
        row->PremiumReward = take(model->DeluxeRewardTrack(), premium, tier);
        rows.push_back(row);
    }
    return rows;
}

void BattlePassUIController::ShowPresentTier() {
    if (!model)
        return;
    PooledSingleAxisLayoutContainerV2 &rows = list->Container();
    // The layout and the row sizes must be current before the snap, as the target position depends
    // on them.
    Layout::RebuildImmediately(GetComponent<RectTransform>());
    rows.CalculateSizes(0);
    // With 12 items in all and 5 of them just granted, the list goes to the tier for 7.
    const int32_t items = model->SafeProgress() - model->GrantedSeasonalQuestItems();
    list->Controller().SnapToIndex(rows, model->GetTierFromProgress(items, true), true, true);
    list->Controller().RefreshItemContainers(true);
}
void BattlePassUIController::ScrollToIndex(int32_t index) {
    // Stops a scroll still under way, so that two routines don't move the list at once.
    CleanupScrollRoutine();
    ScrollViewControllerV2 &view = list->Controller();
    view.ResetScrollPos();
    _scrollingRoutine = StartRoutine(view.ScrollToIndex(&list->Container(), index, true, true, 1));
}

// The theme counts only if it brings a header template; otherwise the default title and image are
// used. The header is created once and later calls just show or hide it, which keeps copies from
// piling up under themeParent.
void BattlePassUIController::ShowTheme(PastryPassThemeData *theme) {
    SceneObject *header = theme ? theme->popupTopTemplate.Get() : nullptr;
    titleText->SetText(Services::Translation()->Translate(header ? theme->eventTitle : "battle_pass_title_00"));
    mainImageObject->SetActive(!header);
    if (header && !instantiatedObject)
        instantiatedObject = Instantiate(header, themeParent.Get());
    if (instantiatedObject)
        instantiatedObject->SetActive(header);
}

void BattlePassUIController::UpdateAirshipPromo() {
    const BattlePassMainQuestModel::AirshipReward next = model->GetNextAirshipRewardId();
    airShipPromoContainer->SetActive(!next.id.empty());
    if (next.id.empty())
        return;
    airshipWeakReferenceImage.LoadAndSetSprite(airshipSpriteTable->GetSpriteWeakReference(next.id));
    airshipUnlockTier->SetText(ToText(next.tier));
    airshipUnlockTier->Host()->SetActive(next.tier != 0);
    // The star stands in for the number at tier 0, as it does in the first row of the list.
    arishipPromoStar->SetActive(next.tier == 0);
}

void BattlePassUIController::OnSecond() const {
    if (!model)
        return;
    ShowOffer();
    if (timerText)
        timerText->SetText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(model->TimeLeft()));
}

// Hides the offer at once instead of waiting for the next OnSecond. A failed purchase leaves the
// offer as it is.
void BattlePassUIController::OnPurchaseCompleted(bool success) {
    if (!success)
        return;
    premiumUnlockAnimation->Play();
    premiumUnlockButton->SetActive(false);
    premiumBacking->SetActive(false);
    premiumRibbonButton->SetInteractable(false);
}
void BattlePassUIController::OnClaimAnimationComplete() {
    if (raycastBlocker)
        raycastBlocker->SetActive(false);
    UpdateAirshipPromo();
}

// --- Buttons ---

void BattlePassUIController::Close() {
    if (model)
        model->onPurchaseComplete.Remove({this, &BattlePassUIController::OnPurchaseCompleted});
    popup->Close();
}
void BattlePassUIController::ShowInfo() const { popup->ShowInfo(); }
void BattlePassUIController::HideInfo() const { popup->HideInfo(); }
void BattlePassUIController::ShowPremiumInfo() const { popup->ShowPremiumInfo(); }

void BattlePassUIController::Describe(TypeDescription<BattlePassUIController> type) {
    using Self = BattlePassUIController;
    type.Fields<&Self::popup, &Self::list, &Self::scrollViewRectTransform, &Self::progressBar, &Self::timerText,
                &Self::premiumUnlockAnimation, &Self::premiumButtonPulseAnimation, &Self::premiumUnlockButton,
                &Self::raycastBlocker, &Self::claimRewardTabTween, &Self::themeParent, &Self::titleText,
                &Self::mainImageObject, &Self::freeRibbon, &Self::premiumRibbon, &Self::premiumBacking,
                &Self::premiumRibbonButton, &Self::airShipPromoContainer, &Self::airshipWeakReferenceImage,
                &Self::airshipSpriteTable, &Self::airshipUnlockTier, &Self::arishipPromoStar>()
        .Methods<&Self::ScrollToIndex, &Self::OnClaimAnimationComplete, &Self::Close, &Self::ShowInfo, &Self::HideInfo,
                 &Self::ShowPremiumInfo>();
}
DESCRIBED_TYPE(BattlePassUIController, "Tarrowby.BattlePassUIController")

}
