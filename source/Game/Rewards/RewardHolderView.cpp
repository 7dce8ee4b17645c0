/*
 * Fills a view with one reward. The model is first sorted into a RewardType, and that type then
 * selects the pip, the wording of its text, the scale of the icon and the sparkle effect. The icon
 * comes from the reward's strategy, or ready-made from ViewData, in which case a running load is
 * cancelled. Views are reused for one reward after another, so an update also has to undo what the
 * previous reward left behind.
 */
#include "Game/Rewards/RewardHolderView.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Game/Configuration/RewardFlowConfig.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Rewards/Strategies/AirshipRewards.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The coin effect needs its object, its configuration flag and a coin reward. If one is missing,
// coins fall back to the usual effect, provided rewardFlowVfx is on. In that case coinRewardVFXObj
// isn't touched, so a caller that reuses the view has to call DisableVFX first, as UpdatePip does.
void RewardHolderViewABTester::ToggleRewardVFX(bool activate, bool isCoin) {
    const RewardFlowConfig &config = RewardFlowConfig::Current();
    const bool isForCoins = coinRewardVFXObj && config.coinRewardFlowVfx && isCoin;
    if (isForCoins)
        coinRewardVFXObj->SetActive(activate);
    // When the coin effect applies, the usual one is switched off even if rewardFlowVfx is off, so
    // the two don't run together.
    if (rewardVFXObj && (isForCoins || config.rewardFlowVfx))
        rewardVFXObj->SetActive(activate && !isForCoins);
}

// Doesn't look at the configuration, so an effect is also switched off if its flag has changed
// since it was started.
void RewardHolderViewABTester::DisableVFX() {
    for (const Ref<SceneObject> &effect : {rewardVFXObj, coinRewardVFXObj}) {
        if (effect)
            effect->SetActive(false);
    }
}

// Coins are recognised by key before a strategy is looked up, so they need no reward service. A
// key without a strategy ends as Common, because both casts of a null pointer give null.
RewardHolderView::RewardType RewardHolderView::RewardModelToRewardType(const Norvex::RewardModel *reward) {
    if (!reward)
        return RewardType::NoValue;
    if (reward->Key == Store::Currencies::COINS)
        return RewardType::Coin;
    const Norvex::IRewardStrategy *strategy = FindRewardStrategy(reward->Key);
    if (dynamic_cast<const TimedReward *>(strategy))
        return RewardType::Timed;
    return dynamic_cast<const AirshipPastryPassReward *>(strategy) ? RewardType::Airship : RewardType::Common;
}

// With the tooltip format an Airship reward gets an empty text, as the table has no wording for
// it. With RewardFormatter, 250 coins read "250" and 3 of a common reward read "x3".
std::string RewardHolderView::GetRewardPipText(const Norvex::RewardModel &reward, RewardType type,
                                               RewardTextFormat format) {
    if (format == RewardTextFormat::GenericRewardToolTipRewardTable)
        return GenericRewardToolTipRewardTable::GetRewardValueTextFromRewardType(type, reward.Quantity);
    if (format == RewardTextFormat::RewardFormatter)
        return RewardFormatter::GetRewardAmount(reward, type != RewardType::Coin, false);
    return "ERROR";
}

// A null reward becomes NoValue, which has no pip, and then leaves through the empty picture to
// Dismiss. A view that was dismissed before stays hidden here until the caller calls Display.
void RewardHolderView::UpdateViewData(const Norvex::RewardModel *reward, RewardTextFormat textFormat, bool pipEnabled) {
    const RewardType type = RewardModelToRewardType(reward);
    UpdatePip(pipEnabled, type, reward ? GetRewardPipText(*reward, type, textFormat) : "");

    const Norvex::IRewardStrategy *strategy = reward ? FindRewardStrategy(reward->Key) : nullptr;
    WeakReference picture = strategy ? strategy->GetAssetFromModel(reward, RewardAssetKeys::ICON) : WeakReference();
    // If the reward names no certain avatar or pass, the general picture of its kind is used.
    if (strategy && picture.IsEmpty())
        picture = strategy->GetAsset(RewardAssetKeys::ICON);
    icon.Load(rewardImage.Get(), picture);
    if (picture.IsEmpty())
        return Dismiss();
    // The scale is set for each type, not just for Airship, so that a reused view returns from 1.5
    // to 1.
    const float scale = type == RewardType::Airship ? 1.5f : 1;
    rewardImage->GetTransform()->SetLocalScale({scale, scale, 1});
}

void RewardHolderView::UpdateViewData(const ViewData &viewData) {
    SetIconSprite(viewData.RewardSprite.Get());
    UpdatePip(true, viewData.RewardType, viewData.ValueText);
}

// Shows at most one pip and hides the others. With pipEnabled false, all pips and both effects end
// up off.
void RewardHolderView::UpdatePip(bool pipEnabled, RewardType type, const std::string &valueText) {
    // The type is used as an index into Pips, so the first three enumerators must keep the order
    // of that array. Airship (3) and NoValue (4) lie beyond its 3 entries and get no pip, and
    // therefore no effect either.
    const PipContainer *shown = pipEnabled && size_t(type) < Pips().size() ? Pips()[size_t(type)] : nullptr;
    for (const PipContainer *pip : Pips()) {
        if (pip->pipContainer)
            pip->pipContainer->SetActive(pip == shown);
    }
    if (shown && shown->pipText)
        shown->pipText->SetText(valueText);
    if (!rewardHolderViewAbTester)
        return;
    rewardHolderViewAbTester->DisableVFX();
    if (shown)
        rewardHolderViewAbTester->ToggleRewardVFX(true, type == RewardType::Coin);
}

// A null sprite leaves the present picture in place. The load is cancelled in either case, since
// it could otherwise replace the new sprite later.
void RewardHolderView::SetIconSprite(Sprite *sprite) {
    icon.Cancel();
    if (rewardImage && sprite)
        rewardImage->SetSprite(sprite);
}

// Hidden pips get the material too, so it is already right when a later update shows another pip.
void RewardHolderView::SetRewardAndPipMaterial(Material *material) {
    rewardImage->SetSharedMaterial(material);
    for (const PipContainer *pip : Pips()) {
        if (pip->pipImage)
            pip->pipImage->SetSharedMaterial(material);
    }
}

// Matches ids exactly against a fixed list, whereas RewardModelToRewardType asks the strategy. A
// new timed reward therefore has to be added here by hand, or its minutes would be shown as a
// count. Airship is never returned.
RewardHolderView::RewardType GenericRewardToolTipRewardTable::GetType(std::string_view rewardId) {
    static constexpr std::string_view timed[] = {"UnlimitedBomb",       "UnlimitedLives",  "UnlimitedRainbow",
                                                 "UnlimitedCross",      "UnlimitedColumn", "UnlimitedRow",
                                                 "UnlimitedPlus5Moves", "UnlimitedBees"};
    if (rewardId == Store::Currencies::COINS)
        return RewardHolderView::RewardType::Coin;
    return std::ranges::count(timed, rewardId) > 0 ? RewardHolderView::RewardType::Timed
                                                   : RewardHolderView::RewardType::Common;
}

// A value of 3 gives "x3" for Common and "3" for Coin. Airship and NoValue give an empty text.
std::string GenericRewardToolTipRewardTable::GetRewardValueTextFromRewardType(RewardHolderView::RewardType type,
                                                                              int32_t value) {
    switch (type) {
    case RewardHolderView::RewardType::Common:
        return Format("x{0}", value);
    case RewardHolderView::RewardType::Coin:
        return ToText(value);
    case RewardHolderView::RewardType::Timed:
        return Norvex::TimeFormat::MinutesToStandardizedHumanReadable(value);
    default:
        return {};
    }
}

void RewardHolderViewABTester::Describe(TypeDescription<RewardHolderViewABTester> type) {
    type.Base<Component>()
        .Fields<&RewardHolderViewABTester::rewardVFXObj, &RewardHolderViewABTester::coinRewardVFXObj>();
}
void RewardHolderView::ViewData::Describe(TypeDescription<ViewData> type) {
    type.Fields<&ViewData::RewardType, &ViewData::RewardSprite, &ViewData::ValueText>();
}
void RewardHolderView::PipContainer::Describe(TypeDescription<PipContainer> type) {
    type.Fields<&PipContainer::pipContainer, &PipContainer::pipImage, &PipContainer::pipText>();
}
void RewardHolderView::Describe(TypeDescription<RewardHolderView> type) {
    type.Base<Component>()
        .Fields<&RewardHolderView::rewardImage, &RewardHolderView::commonPipContainer,
                &RewardHolderView::coinPipContainer, &RewardHolderView::timedPipContainer,
                &RewardHolderView::rewardHolderViewAbTester>()
        .Methods<&RewardHolderView::Display, &RewardHolderView::Dismiss>();
}

DESCRIBED_ENUM(RewardHolderView::RewardType, "Tarrowby.RewardHolderView.RewardType",
               {"Common", RewardHolderView::RewardType::Common}, {"Coin", RewardHolderView::RewardType::Coin},
               {"Timed", RewardHolderView::RewardType::Timed}, {"Airship", RewardHolderView::RewardType::Airship},
               {"NoValue", RewardHolderView::RewardType::NoValue})
DESCRIBED_TYPE(RewardHolderViewABTester, "Tarrowby.RewardHolderViewABTester")
DESCRIBED_TYPE(RewardHolderView, "Tarrowby.RewardHolderView")

}
