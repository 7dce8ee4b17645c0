/*
 * Drives two popups of a collection event: the main one, with the reward tiers and a progress bar,
 * and one that explains the rules. In the main popup, the view turns button clicks into signals,
 * the controller answers them, and the controller hands finished texts, material and colour back
 * to the view. Both popups reach the event through a cast of their model, which has to succeed
 * before anything is filled in. Texts and colours are set at once, while the progress bar and the
 * piece pictures follow when a future delivers its value.
 */
#include "Game/LiveEvents/Collection/CollectionEventV2Popups.h"

#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/EventKit/Popups/RewardTrackerItemScrollObject.h"
#include "Game/Flow/GameController.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Lists/ListView.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Layout.h"

namespace Tarrowby {

using namespace Norvex;

// Takes a view so that the constexpr keys and the model's strings can both be passed; the copy
// into a string is made here.
static std::string Translated(std::string_view key) { return Services::Translation()->Translate(std::string(key)); }

// --- The view of the main popup ---

void CollectionEventV2PopupView::OnCreated() {
    // The inner handler keeps a reference to the signal, not a copy. The signal must therefore
    // live as long as the button can be clicked, as the members passed below do; a local signal
    // would dangle once OnCreated returns.
    const auto raise = [this](const Ref<Button> &button, Signal<CollectionEventV2PopupView> &click) {
        button->Clicked.Add({this, [&click] { click.Raise(); }});
    };
    raise(playButton, PlayButtonClick);
    raise(xButton, XButtonClick);
    raise(infoButton, InfoButtonClick);
}

void CollectionEventV2PopupView::Setup(const ViewData &viewData) {
    titleText->SetText(viewData.Title);
    titleText->SetSharedMaterial(viewData.TitleLetterMaterial);
    bodyText->SetText(viewData.Body);
    ribbonImage->SetColor(viewData.RibbonColor);
}

// --- The main popup ---

void CollectionEventV2PopupViewController::OnCreated() {
    BasePopup::OnCreated();
    view->PlayButtonClick.Add(Delegate(this, &CollectionEventV2PopupViewController::OnPlayButtonClick));
    view->XButtonClick.Add(Delegate(this, &CollectionEventV2PopupViewController::OnXButtonClick));
    view->InfoButtonClick.Add(Delegate(this, &CollectionEventV2PopupViewController::OnInfoClick));
}

void CollectionEventV2PopupViewController::Initialize() {
    CollectionV2GemModel *collection = Collection();
    // RefreshRewardPanel dereferences the model without a check, so this test has to come before
    // it. Without a collection the popup keeps its texts, list and progress bar as they were.
    if (!collection)
        return;
    RefreshRewardPanel();
    const std::string &colour = collection->PopupColorKey();
    view->Setup(
        {Translated(collection->PopupTitleKey()), scriptableCollectionV2PopupThemeTable->GetLetterMaterial(colour),
         Translated(collection->PopupDescriptionKey()), scriptableCollectionV2PopupThemeTable->GetColor(colour)});
    // The builder is a member and not a local, so that it outlives this call while the value of
    // the future may still be pending.
    collectionV2ViewDataBuilder = std::make_unique<CollectionV2ViewDataBuilder>(collection->ClosedChestTierMap());
    collectionV2ViewDataBuilder->GetFutureProgressBarViewDataCurrentTier(*collection)
        ->WithValue({this, [this](const CollectionV2EventProgressBarView::ViewData &bar) {
                         progressBarView->FullyUpdateViewData(bar);
                     }});
}

void CollectionEventV2PopupViewController::RefreshRewardPanel() {
    const CollectionV2GemModel &collection = *Collection();
    const GemUtil::GemUserEvent &event = *collection.GemUserEvent();
    // Both conditions count: as long as a reward is awarded but not yet claimed, the event isn't
    // over, and the last tier isn't shown as earned on that ground.
    const bool isOver = GemUtil::AllRewardsAwarded(event) && GemUtil::AllRewardsClaimed(event);
    const int32_t current = collection.GemEventSequentialRewards().GetRewardTierInProgressIndex();
    const CollectionV2GemModel::Tiers tiers = collection.GemEventSequentialRewards().ToOrderedLinkedList();
    std::vector<ListItem> rows;
    for (const CollectionV2GemModel::Tier &tier : tiers) {
        const int32_t index = tier->TierIndex;
        // Tier indexes count from 0, so of five tiers the one with index 4 is the last.
        const bool isLast = size_t(index) + 1 == tiers.size();
        RewardModels rewards;
        for (const auto &[id, amount] : tier->Config.ItemAmountByItemId)
            rewards.emplace_back(id, amount);
        // With four tiers and current at 2, tiers 0 and 1 are earned, 2 is current and 3 is
        // unearned. The index alone could never mark the last tier as earned while current still
        // points to it, hence the extra test with isOver. If current is negative, no tier is
        // current, and only a finished event shows an earned one, the last.
        const auto state = index < current || (isLast && isOver) ? RewardTrackerItemState::Earned
                           : index == current                    ? RewardTrackerItemState::Current
                                                                 : RewardTrackerItemState::Unearned;
        // The row gets a number counted from 1, so tier 0 is passed as 1, while the chest ordinal
        // is looked up by the index counted from 0. A tier without an ordinal passes 0. The reward
        // list can be moved away because each pass of the loop builds a new one.
        rows.push_back(std::make_shared<RewardTrackerItemScrollObjectData>(
            ScrollObjectTypeEnum::RewardTrackItem, std::move(rewards), index + 1, collection.RewardSeed({tier->TierId}),
            state, isLast, Delegate(this, &CollectionEventV2PopupViewController::ShowToolTip),
            collection.TryGetTierChestOrdinal(index).value_or(0)));
    }
    // When the popup opens for the first time, the list has no size yet.
    Layout::RebuildImmediately(GetComponent<RectTransform>());
    track->Show(std::move(rows));
    // A negative index has no row to scroll to, so the list then stays as Show left it.
    if (current < 0)
        return;
    // The refresh comes after the snap, so that it works with the position the list has moved to.
    track->Controller().SnapToIndex(track->Container(), current, false, false);
    track->Controller().RefreshItemContainers(true);
}

void CollectionEventV2PopupViewController::ShowToolTip(const RewardModels &rewards, RectTransform *target) {
    // Passes UNSEEDED here, although the rows themselves are built with a seed made from their
    // tier id.
    rewardToolTip->UpdateViewData(rewards, target, RewardHolderView::RewardTextFormat::RewardFormatter,
                                  IRewardService::UNSEEDED);
    rewardToolTip->ShowInWorldSpace(target->Position(), true, true);
}

void CollectionEventV2PopupViewController::OnInfoClick() {
    const auto info = std::make_shared<CollectionEventV2InfoPopupConfig>();
    // Hands on the id of this event, because the Setup of the info popup needs a collection as its
    // own model and otherwise returns false.
    info->ID = EventId();
    Services::Popup()->DisplayImmediate(info);
}

void CollectionEventV2PopupViewController::Play() {
    Affirmative();
    const ServiceRef<User> user;
    // The popup has already been answered by Affirmative at this point. Without a user, or without
    // a level progression component, no level is started.
    if (const auto *levels = user ? user->GetComponent<ILevelProgressionManager>() : nullptr)
        ServiceRef<GameController>()->PlayLevel(levels->UnlockedLevel());
}

// --- How it works ---

bool CollectionEventV2InfoPopup::Setup() {
    if (!BaseEventPopup<CollectionEventV2InfoPopupConfig>::Setup())
        return false;
    // SetupTexts and SetupVisuals dereference this member without a check, so they may run only
    // after the cast has succeeded. For an event of another kind the cast gives null, and Setup
    // fails before it touches any text or image.
    collectionV2GemModel = dynamic_cast<CollectionV2GemModel *>(Model());
    if (!collectionV2GemModel)
        return false;
    SetupTexts();
    SetupVisuals();
    return true;
}

void CollectionEventV2InfoPopup::SetupTexts() {
    const CollectionV2GemModel &collection = *collectionV2GemModel;
    titleText->SetText(Translated(collection.PopupTitleKey()));
    titleText->SetSharedMaterial(scriptableCollectionV2PopupThemeTable->GetLetterMaterial(collection.PopupColorKey()));
    // The variant only chooses the fallback: "GreenVariant" gives the green text and any other
    // value the blue one. A key that the model supplies itself takes precedence over both.
    const std::string_view usual = collection.Variant() == "GreenVariant" ? Step1GreenKey : Step1BlueKey;
    step1Text->SetText(Translated(collection.InfoPopupStep1TextKey().value_or(std::string(usual))));
    step2Text->SetText(Translated(Step2Key));
    step3Text->SetText(Translated(Step3Key));
    ctaText->SetText(Translated(CtaKey));
}

void CollectionEventV2InfoPopup::SetupVisuals() {
    CollectionV2GemModel &collection = *collectionV2GemModel;
    ribbonImage->SetColor(scriptableCollectionV2PopupThemeTable->GetColor(collection.PopupColorKey()));
    collectionV2ViewDataBuilder = std::make_unique<CollectionV2ViewDataBuilder>(collection.ClosedChestTierMap());
    collectionV2ViewDataBuilder->GetFutureProgressBarViewDataCurrentTier(collection)
        ->WithValue({this, [this](const CollectionV2EventProgressBarView::ViewData &bar) {
                         // The sprite comes from the same view data that feeds the progress bar of
                         // the main popup, so both popups show the same target object for the
                         // current tier.
                         for (const Ref<Image> &block : {block1, block2})
                             block->SetSprite(bar.TargetObjectSprite.Get());
                     }});
    // This is the same value for which CollectionV2BoardCommandListener::IsWanted accepts pieces
    // of every variant, so a change to its meaning affects both places.
    ToggleDefaultBoard(collection.Variant() == MatchGame::IBoardStatsCollector::AnyVariant);
}

void CollectionEventV2PopupConfig::Describe(TypeDescription<CollectionEventV2PopupConfig> type) {
    using Self = CollectionEventV2PopupConfig;
    type.Base<EventPopupConfig>().Fields<&Self::rewards, &Self::giftbox, &Self::currentRewardIndex>();
}
void CollectionEventV2PopupView::Describe(TypeDescription<CollectionEventV2PopupView> type) {
    using Self = CollectionEventV2PopupView;
    type.Base<Component>()
        .Fields<&Self::playButton, &Self::xButton, &Self::infoButton, &Self::titleText, &Self::bodyText,
                &Self::ribbonImage>();
}
void CollectionEventV2PopupViewController::Describe(TypeDescription<CollectionEventV2PopupViewController> type) {
    using Self = CollectionEventV2PopupViewController;
    // The view data builder isn't among the fields, since Initialize creates it at run time.
    type.Base<BaseEventPopup<CollectionEventV2PopupConfig>>()
        .Fields<&Self::track, &Self::view, &Self::progressBarView, &Self::scriptableCollectionV2PopupThemeTable,
                &Self::rewardToolTip>();
}
void CollectionEventV2InfoPopup::Describe(TypeDescription<CollectionEventV2InfoPopup> type) {
    using Self = CollectionEventV2InfoPopup;
    // The model and the view data builder are left out, since Setup and SetupVisuals fill them at
    // run time.
    type.Base<BaseEventPopup<CollectionEventV2InfoPopupConfig>>()
        .Fields<&Self::titleText, &Self::step1Text, &Self::step2Text, &Self::step3Text, &Self::ctaText,
                &Self::scriptableCollectionV2PopupThemeTable, &Self::ribbonImage, &Self::block1, &Self::block2,
                &Self::board>();
}
DESCRIBED_EVENT_POPUP(CollectionEventV2PopupConfig)
DESCRIBED_EVENT_POPUP(CollectionEventV2InfoPopupConfig)
DESCRIBED_TYPE(CollectionEventV2PopupView, "Tarrowby.CollectionEventV2PopupView")
DESCRIBED_TYPE(CollectionEventV2PopupViewController, "Tarrowby.CollectionEventV2PopupViewController")
DESCRIBED_TYPE(CollectionEventV2InfoPopup, "Tarrowby.CollectionEventV2InfoPopup")

}
