/*
 * Fills one row of the league standings and runs the reward tooltip that belongs to it. Initialize
 * has to come first: it sets the team id that the name lookup and IdOverride use, and the tab
 * through which the reward pictures are reached. SetupRewards then keeps the rewards, hooks up the
 * preview button and starts one load per reward, and the last answer hands the finished list to
 * the tooltip. The pictures live in a map reached through the leaderboard, not in the row. A tap
 * shows the tooltip, which moves to another parent while it is seen and back when it has hidden.
 */
#include "Game/Leagues/Tab/LeaguesTeamItem.h"

#include "Game/Leagues/Tab/LeaguesBindable.h"
#include "Game/Leagues/Tab/LeaguesLeaderboardBindable.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Teams/ClubsNameUtil.h"

#include "Engine/Rewards/IRewardService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;

static const std::string NO_TEAM = "-";

void LeaguesTeamItem::Initialize(std::string_view myTeamId, int32_t, const LeaguesTeam *itemData,
                                 Tarrowby::LeaguesBindable *tab, Transform *rewardToolTipContainer,
                                 GenericRewardTooltip *sharedTooltip) {
    // An item with an empty id is treated like a missing one, so clubId isn't empty after this.
    clubId = itemData && !itemData->ID().empty() ? itemData->ID() : NO_TEAM;
    leaguesBindable = tab;
    rewardTooltipTargetAttachment = rewardToolTipContainer;
    sharedGenericRewardTooltip = sharedTooltip;

    const auto show = [](const Ref<Label> &label, const std::string &text) {
        if (label)
            label->SetText(text);
    };
    show(rankText, itemData ? itemData->Rank() : NO_TEAM);
    show(teamScoreText, itemData ? ToText(itemData->Score()) : NO_TEAM);
    if (itemData)
        ShowIdentity(*itemData);
    else
        show(teamNameText, NO_TEAM);
    // A row without a team has "-" as its clubId, so without the second test a player whose id is
    // also "-" would get an empty row marked as their own.
    if (!myTeamId.empty() && myTeamId != NO_TEAM && myTeamId == clubId)
        LocalPlayerSetup();
}

// The name is looked up by clubId and not by the id in team, so Initialize must have stored that
// id before this is called.
void LeaguesTeamItem::ShowIdentity(const LeaguesTeam &team) {
    if (teamNameText)
        teamNameText->SetText(ClubsNameUtil::GetClubName(teamNameText, clubId, team.Name()));
    LoadTeamIcon(team.Icon());
}

void LeaguesTeamItem::LocalPlayerSetup() {
    if (teamBgImg)
        teamBgImg->SetEnabled(false);
    if (myTeamBgImg)
        myTeamBgImg->SetEnabled(true);
}

std::optional<std::string> LeaguesTeamItem::IdOverride() const {
    // A button named "Row" in the row of club "42" gives "Row_42", which tells the same button
    // apart in different rows.
    return Button() ? std::optional(Button()->Name() + "_" + clubId) : std::nullopt;
}

// --- Pictures ---

void LeaguesTeamItem::LoadSprite(const std::string &key, Image *image) {
    const ServiceRef<ISpriteService> sprites;
    // The key is checked before the load starts, so for an empty or unknown key the image isn't
    // touched at all.
    if (!key.empty() && sprites && sprites->ContainsKey(key))
        ImageExtensions::SafeSetSpriteFuture(image, sprites->TryLoadSprite(key, true));
}

int32_t LeaguesTeamItem::GetImageIndexFromMotionZone(int32_t zone) const {
    // GetRewardBoxImageName turns -1 into an empty name, which LoadSprite then ignores.
    if (giftBoxColors.empty())
        return -1;
    // Promotion minus itself is 0, which is GOLD, and each step down in zone moves one index
    // further, to SILVER and BRONZE. A zone outside -1 to 1, such as 2, gives PINK.
    return std::abs(zone) <= 1 ? LeaguesTeam::ZONE_PROMOTE - zone : PINK;
}

std::string LeaguesTeamItem::GetRewardBoxImageName(int32_t index) const {
    if (index < 0 || index >= std::ssize(giftBoxColors))
        return "";
    // With the default fields, index 1 gives "giftbox_silver_close".
    return giftBox + "_" + giftBoxColors[index] + "_" + close;
}

// --- Rewards ---

std::map<std::string, Ref<Sprite>> *LeaguesTeamItem::SpriteDict() const {
    // Looked up anew on each call, because either the tab or its leaderboard may be null. Callers
    // have to handle a null result.
    const auto standings = leaguesBindable ? leaguesBindable->LeaguesLeaderboardBindable() : nullptr;
    return standings ? &standings->SpriteDict() : nullptr;
}

bool LeaguesTeamItem::SetupRewards(const Norvex::RewardModels &newRewards, bool currentActive) {
    auto *const sprites = SpriteDict();
    if (sprites)
        sprites->clear();
    // Stored even when empty, so that a later tap finds no rewards and doesn't show those of an
    // earlier call.
    rewards = newRewards;
    if (rewards.empty())
        return false;
    if (rewardPreviewButton) {
        rewardPreviewButton->Host()->SetActive(true);
        AddOnce(rewardPreviewButton->Clicked, {this, &LeaguesTeamItem::HandleTapRewardInfo});
        rewardPreviewButton->SetEnabled(currentActive);
    }
    // The count must be complete before the first load, since LoadRewardIcon can answer at once.
    // Counting up inside the loop would let the first such answer reach zero and fill the tooltip
    // too early.
    rewardsCount = rewards.size();
    // The loop walks a copy, so it stays valid even if a callback replaces the rewards meanwhile.
    for (const Norvex::RewardModel &reward : Norvex::RewardModels(rewards))
        LoadRewardIcon(reward.Key);
    return true;
}

void LeaguesTeamItem::LoadRewardIcon(const std::string &rewardName) {
    // Runs once for each reward, with or without a sprite. With three rewards the count goes 2, 1,
    // 0, and only the third answer updates the tooltip. The map is fetched again here because the
    // tab may have changed or gone during the load.
    const auto onLoaded = [this, rewardName](const Ref<Sprite> &sprite) {
        if (auto *const sprites = SpriteDict(); sprites && sprite)
            (*sprites)[rewardName] = sprite;
        if (--rewardsCount == 0)
            GenericRewardTooltipUpdateViewData();
    };
    const auto *sprites = SpriteDict();
    const ServiceRef<Norvex::IRewardService> service;
    const Norvex::IRewardStrategy *strategy = service ? service->GetReward(rewardName) : nullptr;
    const WeakReference icon = strategy ? strategy->GetAsset(RewardAssetKeys::ICON) : WeakReference();
    const bool isKnown = sprites && sprites->contains(rewardName);
    // A picture that is already in the map, or a reward without an icon, needs no load. Such a
    // reward is still answered below with null, which keeps the stored picture and lets the count
    // reach zero.
    const SpriteFuture load =
        isKnown || icon.IsEmpty() ? nullptr : ServiceRef<ISpriteService>()->TryLoadSprite(icon, true);
    if (load)
        load->WithValue({this, onLoaded});
    else
        onLoaded(nullptr);
}

void LeaguesTeamItem::GenericRewardTooltipUpdateViewData() {
    if (!genericRewardTooltip)
        return;
    GenericRewardTooltip::ViewData data;
    data.TargetRect = genericRewardTooltipTarget;
    const auto *sprites = SpriteDict();
    for (const Norvex::RewardModel &reward : rewards) {
        const RewardHolderView::RewardType type = RewardHolderView::RewardModelToRewardType(&reward);
        // A reward without a picture stays in the list with a null sprite, so its amount is still
        // shown.
        const bool hasSprite = sprites && sprites->contains(reward.Key);
        data.Rewards.push_back(
            {type, hasSprite ? sprites->at(reward.Key) : nullptr,
             GenericRewardToolTipRewardTable::GetRewardValueTextFromRewardType(type, reward.Quantity)});
    }
    genericRewardTooltip->UpdateViewData(data);
}

void LeaguesTeamItem::HandleTapRewardInfo() {
    // Tracked before the checks below, so a tap that shows nothing is reported too.
    if (Button())
        Tarrowby::LeaguesBindable::OnAdHocButtonClickedForTracking(*Button());
    // HideRewards acts as well as tests: if the timer was running, this tap stops it and ends here
    // instead of showing the tooltip again.
    if (rewards.empty() || HideRewards() || !genericRewardTooltip)
        return;
    // Both handlers are attached before Show, so they are in place when its tween begins.
    genericRewardTooltip->StartShowTween.Set(Delegate(this, &LeaguesTeamItem::RewardTooltipStartShowTween));
    AddOnce(genericRewardTooltip->HideTweenComplete, {this, &LeaguesTeamItem::RewardTooltipHideTweenComplete});
    genericRewardTooltip->Show();
}

bool LeaguesTeamItem::HideRewards() {
    // Must be read before the next line, which empties hideTimer.
    const bool wasRunning = !hideTimer.IsOver();
    std::exchange(hideTimer, nullptr).Stop();
    return wasRunning;
}

Routine LeaguesTeamItem::HideRewardTimer() {
    co_await WaitForSeconds(hideRewardDelay);
    HideRewards();
}

// Puts the tooltip over the other rows while it is seen.
void LeaguesTeamItem::RewardTooltipStartShowTween() {
    // Both parents are required, because without the second one the tooltip couldn't be moved back
    // after hiding.
    if (rewardTooltipTargetAttachment && rewardTooltipRevertAttachment)
        genericRewardTooltip->GetTransform()->SetParent(rewardTooltipTargetAttachment.Get());
}
void LeaguesTeamItem::RewardTooltipHideTweenComplete() {
    if (rewardTooltipTargetAttachment && rewardTooltipRevertAttachment)
        genericRewardTooltip->GetTransform()->SetParent(rewardTooltipRevertAttachment.Get());
}

void LeaguesTeamItem::SharedRewardTooltipStartShowTween() {
    if (!sharedGenericRewardTooltip || !genericRewardTooltip)
        return;
    // The row's own tooltip serves as the model for the layout: the shared one takes over its
    // arrow, its container's offset and its position.
    sharedGenericRewardTooltip->CopyArrowDirection(*genericRewardTooltip);
    sharedGenericRewardTooltip->CopyContainerLocalPosition(*genericRewardTooltip);
    sharedGenericRewardTooltip->GetTransform()->SetPosition(genericRewardTooltip->GetTransform()->Position());
}

void LeaguesTeamItem::OnDestroyed() {
    // While it is seen, the tooltip hangs under a parent outside its usual place and wouldn't go
    // away with that place, so it is destroyed here. One that is still under its usual parent is
    // left to that parent.
    if (genericRewardTooltip && rewardTooltipRevertAttachment &&
        !genericRewardTooltip->GetTransform()->IsChildOf(rewardTooltipRevertAttachment.Get()))
        Destroy(genericRewardTooltip->Host());
}

void LeaguesTeamItem::Describe(TypeDescription<LeaguesTeamItem> type) {
    using Self = LeaguesTeamItem;
    // Only the parts and settings of the row are listed. What Initialize and SetupRewards store,
    // such as clubId and rewards, is left out.
    type.Base<Component>()
        .Fields<&Self::rankText, &Self::teamScoreText, &Self::teamNameText, &Self::teamIconImg, &Self::ribbonImg,
                &Self::teamBgImg, &Self::myTeamBgImg, &Self::rewardBoxImg, &Self::giftBoxColors, &Self::giftBox,
                &Self::close, &Self::rewardPreviewButton, &Self::hideRewardDelay, &Self::genericRewardTooltip,
                &Self::genericRewardTooltipTarget, &Self::rewardTooltipRevertAttachment>();
}
DESCRIBED_TYPE(LeaguesTeamItem, "Tarrowby.LeaguesTeamItem")

}
