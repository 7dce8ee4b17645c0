/*
 * Tracks how gathered pieces fill a chain of reward tiers. Just before a level is won,
 * OnLevelPreWinEvent counts the pieces, notes in lastCollectedStuff how they spread over the
 * tiers, and then raises the score. The bar on the map reads that record together with
 * hasPendingAnimation, and entering a level rebuilds the record from the full tiers that still
 * wait for their rewards. The tiers themselves are read anew when the user event is set. The event
 * is active only while its bundle is ready.
 */
#include "Game/LiveEvents/Collection/CollectionV2GemModel.h"

#include "Game/EventKit/EventScores.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/Collection/CollectionV2BoardCommandListener.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Rewards/RewardContainers.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// --- The bundle ---

static void LogBundle(const std::string &message) {
    Services::GetLogger<CollectionV2GemModel>().Debug("[CollectionV2BundleLoader]{0}", message);
}

void CollectionV2BundleLoader::TryDownload() const {
    const ServiceRef<FeatureService> features;
    LogBundle(Format("[TryDownload] Call - featureService:{0} featureName:{1}", bool(features), FeatureName));
    // The service may be absent. Then nothing is requested here, and IsFeatureReady returns false.
    if (features)
        features->LoadBundleOnlyFeature(std::string(FeatureName), [](bool isReady) {
            LogBundle(Format("[TryDownload] OnLoad - featureName:{0} IsFeatureReady:{1}", FeatureName, isReady));
        });
}

bool CollectionV2BundleLoader::IsFeatureReady() const {
    const ServiceRef<FeatureService> features;
    const bool isReady = features && features->IsBundleOnlyFeatureReady(std::string(FeatureName), true);
    // The text is only built if it is logged, since this function is called all the time.
    if (Services::GetLogger<CollectionV2GemModel>().DebugEnabled())
        LogBundle(Format("[IsFeatureReady] Call - featureService:{0} IsFeatureReady:{1}", bool(features), isReady));
    return isReady;
}

// --- Life cycle ---

CollectionV2GemModel::CollectionV2GemModel() = default;
// Defined here because the header only declares CollectionV2BoardCommandListener, and the
// unique_ptr needs the full type to destroy it.
CollectionV2GemModel::~CollectionV2GemModel() = default;

// Replaces the whole object, so a reference from GemEventSequentialRewards() must not be kept
// across a change of the user event.
void CollectionV2GemModel::ReadTiers(const UserEvent &userEvent) {
    GemEventSequentialScoreRewards =
        std::make_shared<CollectionV2GemEventSequentialRewards>(userEvent, std::string(SCORE_NAME));
}

void CollectionV2GemModel::Initialize(UserEvent userEvent) {
    // Comes first for two reasons: the next line moves userEvent away, and methods such as
    // Progress and ObjectType dereference the tiers, which are null until now.
    ReadTiers(userEvent);
    BaseTBGemModel::Initialize(std::move(userEvent));
    // Must come before SetUpTierChestKeyMap, which goes through the TierChestMap of this data.
    collectionV2Data = GetGemEventData<CollectionV2Data>();
    SetupLastCollectedStuff();
    collectionV2BundleLoader.TryDownload();
    SetUpTierChestKeyMap();
}

void CollectionV2GemModel::AddEventListeners() {
    BaseTBGemModel::AddEventListeners();
    collectionV2BoardCommandListener =
        std::make_unique<CollectionV2BoardCommandListener>(breakViewTemplate.Get(), *this);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &CollectionV2GemModel::OnLevelPreWinEvent);
    handlers.Add<EnteringLevel>(this, &CollectionV2GemModel::OnEnteringLevel);
}

void CollectionV2GemModel::RemoveEventListeners() {
    BaseTBGemModel::RemoveEventListeners();
    // The listener was given a reference to this model, so it is destroyed here. AddEventListeners
    // makes a new one.
    collectionV2BoardCommandListener.reset();
}

void CollectionV2GemModel::OnGemUserEventSet() {
    BaseTBGemModel::OnGemUserEventSet();
    // The new user event may carry another score or other settings, so both are read again.
    // lastCollectedStuff is left alone, since it describes the last level and not the present
    // score.
    ReadTiers(GemUserEvent());
    collectionV2Data = GetGemEventData<CollectionV2Data>();
}

bool CollectionV2GemModel::IsActive() const {
    // The bundle is only asked for while the base event is active, because asking may start
    // another request.
    return BaseTBGemModel::IsActive() && collectionV2BundleLoader.IsFeatureReady();
}

// Keeps the event while the bar on the map has rewards to claim. Once the time is over, the bar is gone, and so the
// event ends.
void CollectionV2GemModel::CleanupInProgressState() {
    if (TimeLeft() <= 0 || RewardsIdsToClaim().empty())
        BaseTBGemModel::CleanupInProgressState();
}

// --- Pieces ---

std::string CollectionV2GemModel::ObjectType() const {
    // Without a current tier the name is empty, which CountPiecesOfLevel takes as nothing to
    // count.
    const Tier &tier = GemEventSequentialScoreRewards->CurrentRewardTier;
    return tier ? tier->BlockName() : "";
}
std::string CollectionV2GemModel::Variant() const {
    const Tier &tier = GemEventSequentialScoreRewards->CurrentRewardTier;
    return tier ? tier->VariantName() : "";
}

// Counts only blocks of the current tier's kind and variant. Pieces that a later tier asks for
// don't count in this level, even if the win reaches that tier.
int32_t CollectionV2GemModel::CountPiecesOfLevel() const {
    const std::string block = ObjectType();
    const ServiceRef<MatchGame::IBoardStatsCollector> collected;
    if (block.empty() || !collected)
        return 0;
    return GemEventSequentialScoreRewards->TryAndClampScorePerRewardTier(
        collected->GetBlocksCollectedByName(block, Variant()));
}

int32_t CollectionV2GemModel::GetCount(bool fromLastProgress) const {
    return fromLastProgress ? GemEventSequentialScoreRewards->CurrentScoreInTier() : CountPiecesOfLevel();
}

float CollectionV2GemModel::Progress() const {
    return PreviouslyCompleted() ? 1 : GemEventSequentialScoreRewards->CurrentRewardProgressPercentage();
}

// Only the newest level counts: with level 57 unlocked, a replay of level 40 gives false, and so
// does side content. If either source is missing, the level can't be judged, so a warning is
// logged and it counts.
bool CollectionV2GemModel::IsOnALevelThatCanProgressScore() const {
    if (levelProgressionManager && levelDataPayload)
        return levelDataPayload->CurrentLevel() == levelDataPayload->UnlockedLevel() &&
               !levelProgressionManager->IsSideContentActive();
    TypedLogger().Warn("{0}{1}",
                       levelProgressionManager ? "Level data payload is null. EventId: "
                                               : "Level progression Manager is null. EventId: ",
                       GemUserEvent()->Id);
    return true;
}

void CollectionV2GemModel::OnLevelPreWinEvent(MatchGame::LevelPreWinEvent &event) {
    if (!IsActive() || !IsOnALevelThatCanProgressScore() || !event.isLevelingUp)
        return;
    if (!GemEventSequentialScoreRewards->CurrentRewardTier) {
        TypedLogger().Warn("Current reward tier in progress is null. EventId: {0}", GemUserEvent()->Id);
        return;
    }
    const int32_t count = CountPiecesOfLevel();
    if (count <= 0)
        return;
    // Must come before IncrementScore, since GetCollectedStuff starts from the score that the
    // player had before the win.
    lastCollectedStuff = GetCollectedStuff(count);
    hasPendingAnimation = true;
    IncrementScore(count, std::string(SCORE_NAME));
}

// Notes the full tiers that the bar on the map hasn't shown yet. So they are paid after this level, even if it brings
// no pieces.
void CollectionV2GemModel::OnEnteringLevel() {
    // SetupLastCollectedStuff sets the flag again, except when all rewards are claimed. It doesn't
    // clear the flag in that case, so this line has to.
    hasPendingAnimation = false;
    SetupLastCollectedStuff();
}

// For example, if `taken` is -4 and `delta` is 3, max(-4, 0) adds 0. If `delta` is -3, max(-4, -3)
// lowers the score by exactly 3. If only 5 of 8 pieces fit, 5 are added.
void CollectionV2GemModel::IncrementScore(int32_t delta, const std::string &scoreName, Action success, Action fail) {
    const int32_t taken = GemEventSequentialScoreRewards->TryAndClampScorePerRewardTier(delta);
    // If the score is already beyond its limit, `taken` is negative. But only a negative `delta` may lower the score.
    BaseTBGemModel::IncrementScore(std::max(taken, std::min(delta, 0)), scoreName, std::move(success), std::move(fail));
}

// --- Progress of a level ---

static CollectionV2CollectedStuffTierInfo InfoOf(const CollectionV2SequentialScoreRewardTier &tier, int32_t previous,
                                                 int32_t now) {
    return {.TierIndex = tier.TierIndex,
            .TierPreviousValue = previous,
            .TierNewValue = now,
            .TierTargetValue = tier.TargetScore(),
            .TierRewardId = tier.TierId,
            .RewardItemAmountByItemId = tier.Config.ItemAmountByItemId,
            .ObjectType = tier.BlockName(),
            .ObjectVariant = tier.VariantName()};
}

std::vector<CollectionV2CollectedStuffTierInfo> CollectionV2GemModel::WaitingTiers() const {
    std::vector<CollectionV2CollectedStuffTierInfo> waiting;
    // These tiers are noted as filled from 0 to their target. WasFull tells them apart from the
    // tiers that the last level filled.
    for (const Tier &tier : RewardTiersToCollect())
        waiting.emplace_back(InfoOf(*tier, 0, tier->TargetScore())).WasFull = true;
    return waiting;
}

// Lists the waiting tiers first, then pours the pieces into the chain from the current tier on.
// For example, with targets 10 and 20, a score of 7 in the first tier and 8 new pieces, the first
// has room for 3 and goes from 7 to 10. The other 5 take the second from 0 to 5, so only the first
// is full.
CollectionV2CollectedStuff CollectionV2GemModel::GetCollectedStuff(int32_t collectedPiecesAmount) const {
    CollectionV2CollectedStuff stuff{.TotalCollectedAmount = std::max(0, collectedPiecesAmount),
                                     .CollectedStuffTierInfos = WaitingTiers()};
    stuff.HasRewardsToBeCollected = stuff.TierCount() > 0;
    const CollectionV2SequentialScoreRewardTier *tier = GemEventSequentialScoreRewards->CurrentRewardTier.get();
    int32_t previous = GemEventSequentialScoreRewards->CurrentScoreInTier();
    for (int32_t remaining = collectedPiecesAmount; tier && remaining > 0; tier = tier->NextRewardTier) {
        const int32_t room = tier->TargetScore() - previous;
        stuff.CollectedStuffTierInfos.push_back(InfoOf(*tier, previous, previous + std::min(remaining, room)));
        // An exact fit counts as full. `remaining` is then 0 and the loop ends, so the next tier
        // gets no empty entry.
        const bool isFull = remaining >= room;
        stuff.HasRewardsToBeCollected |= isFull;
        // Each round overwrites this, so the last tier reached decides. HasRewardsToBeCollected is
        // gathered with |= instead, since one full tier is enough.
        stuff.HasFinishedEvent = isFull && !tier->NextRewardTier;
        remaining -= room;
        // Only the current tier may have been started before. All later ones fill from 0.
        previous = 0;
    }
    return stuff;
}

void CollectionV2GemModel::SetupLastCollectedStuff() {
    lastCollectedStuff = {};
    if (GemUtil::AllRewardsClaimed(*GemUserEvent()))
        return;
    hasPendingAnimation = true;
    lastCollectedStuff.CollectedStuffTierInfos = WaitingTiers();
    // This is a number of tiers, not of pieces. HasProgressed only asks whether it is above 0, so
    // two waiting tiers let the bar play its animation, and none prevent it although
    // hasPendingAnimation is set.
    lastCollectedStuff.TotalCollectedAmount = lastCollectedStuff.TierCount();
    lastCollectedStuff.HasRewardsToBeCollected = lastCollectedStuff.TierCount() > 0;
}

// Fills a new map and publishes it only when it is complete. Views that hold the former map keep
// it unchanged. Without a provider the map stays empty and lacks even DEFAULT_CHEST.
void CollectionV2GemModel::SetUpTierChestKeyMap() {
    const auto chests = std::make_shared<ChestSprites>();
    if (auto *provider = GetComponent<RewardContainerProvider>()) {
        for (const TierChestOrdinal &chest : collectionV2Data.TierChestMap)
            (*chests)[chest.Tier] = provider->GetContainerClosedSpriteOrdinal(chest.ChestOrdinal);
        (*chests)[DEFAULT_CHEST] = provider->GetContainerClosedSpriteOrdinal(0);
    }
    closedChestTierMap = chests;
}

// Turns a tier and a score within it into a total. For tiers 0, 1 and 2 with targets 10, 20 and
// 30, tier 2 with score 4 means 10 + 20 + 4 = 34. With a raw score of 12, the delta is 22.
// Negative arguments count as 0.
void CollectionV2GemModel::DebugSetTierAndScore(int32_t tierIndex, int32_t scoreInTier, Action onSuccess) {
    int32_t wanted = std::max(0, scoreInTier);
    for (const Tier &tier : GemEventSequentialScoreRewards->OrderedLinkedList)
        if (tier->TierIndex < std::max(0, tierIndex))
            wanted += tier->TargetScore();
    const int32_t delta = wanted - RawScore(SCORE_NAME);
    if (delta == 0)
        return;
    // Only a rise gives the bar something to play. As after a level, the record is made before the
    // score changes.
    if (delta > 0) {
        lastCollectedStuff = GetCollectedStuff(delta);
        hasPendingAnimation = true;
    }
    // Calls the base directly, so the delta is neither limited to what the tiers can hold nor kept
    // from lowering the score.
    BaseTBGemModel::IncrementScore(delta, std::string(SCORE_NAME), std::move(onSuccess));
}

void CollectionV2GemModel::Describe(TypeDescription<CollectionV2GemModel> type) {
    // The score is declared under the same constant that ReadTiers and the increments use, so all
    // of them mean one score.
    type.Base<BaseTBGemModel>()
        .Fields<&CollectionV2GemModel::breakViewTemplate>()
        .Mark(EventSettings().Reads<CollectionV2Data>())
        .Mark(EventScores{{std::string(SCORE_NAME)}});
}
DESCRIBED_TYPE(CollectionV2GemModel, "Tarrowby.CollectionV2GemModel")

}
