#pragma once

#include "Game/EventKit/Popups/IEventPopupTraits.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/Map/Island/MapProgression.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

struct DebugLevelChange;

// The base of the milestones, and of other events that put rewards along the map: each tier is a sub-quest, reached so
// many won levels after the event's start. The map shows an icon on the level of each tier, and at its edge where that
// lies on a later island. A concrete event adds its pictures; LevelMilestonesQuestModel is an example.
class AbstractProgressionQuest : public BaseTBQuestModel,
                                 public IEventFTUE,
                                 public IComingSoon,
                                 public IFinalPopup,
                                 public IOnMapProgression {
public:
    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    // With nothing left of an earlier run.
    void Activate() override;

    // --- What designers set ---

    virtual int32_t UnlockLevelDisplay() const { return ConfigData<int32_t>("unlockLevel", 0); }
    // The teaser comes from this level on, each so many levels, until the event unlocks. The times are in Unix seconds;
    // 0 is no limit.
    virtual int32_t PreUnlockLevel() const { return ConfigData<int32_t>("preUnlockMinLevel", 0); }
    virtual int32_t PreUnlockLevelPeriod() const { return ConfigData<int32_t>("preUnlockPeriod", 1); }
    virtual int64_t PreUnlockStart() const { return ConfigData<int64_t>("preUnlockStartSeconds", 0); }
    virtual int64_t PreUnlockEnd() const { return ConfigData<int64_t>("preUnlockEndSeconds", 0); }
    virtual int32_t FTUECooldownHours() const { return ConfigData<int32_t>("FTUECooldownHours", 0); }
    bool ShowAllIcons() const override { return ConfigData<bool>("showAllIcons", true); }
    virtual bool NextMapShine() const { return ConfigData<bool>("nextMapShine", true); }
    virtual bool UsingUnlockLevelForProgress() const { return ConfigData<bool>("usingUnlockLevelForProgress", false); }

    // --- How far it is ---

    // Also those before the event began.
    virtual int32_t BeatenLevels() const { return StartBeatenLevels() + LevelWins(); }
    int32_t StartBeatenLevels() const { return GetStateData<int32_t>("startBeatenLevels", 0); }
    int32_t LevelWins() const { return GetStateData<int32_t>("levelWins", 0); }
    int32_t Tiers() const { return int32_t(SubQuestIds().size()); }
    // From 0; -1 is none.
    int32_t GetLastCompletedTier() const;
    // What the map's edge points at, as a tier and as its quest. The latter may be none.
    int32_t OffMapTier() const;
    const BaseTBQuestModel *OffMapSubquest() const;
    int32_t TierForLevel(int32_t level) const;
    // Where the next reward stands. 0 is nowhere.
    int32_t NextRewardLevel() const;

    // --- What the player is shown ---

    bool CanShowForLevel(int32_t level, bool isLevelingUp) const override;
    bool CanShowForIsland(int32_t island) const;
    bool IsFinalIsland() const;
    // False once in each cooldown.
    bool HasShownFTUE() const override;
    void SetHasShownFTUE(bool has) override;
    // True once for each level.
    bool CanShowComingSoon() const override;
    bool CanShowFinalPopup() const override;
    void SetCanShowFinalPopup(bool can) override { SetStateData("finalPopupSeen", !can); }
    virtual WeakReference MapSprite(int32_t tier) const = 0;
    // May be none.
    virtual WeakReference OpenBoxSprite(int32_t) const { return {}; }

    static void Describe(TypeDescription<AbstractProgressionQuest> type);

protected:
    void AddEventListeners() override;
    void OnQuestModelActivated(Norvex::QuestModelActivated &event) override;
    void OnFinishUserStateChangeEvent() override;

    virtual void OnWinLevel(MatchGame::LevelPreWinEvent &event);
    virtual void OnLevelSkip(DebugLevelChange &event);
    virtual void OnLevelLoad();

private:
    void ResetIfDue();
    // Those with a model, in their order.
    std::vector<BaseTBQuestModel *> SubQuests() const;
    bool IsRainbowRun() const;
    int32_t UnlockedLevelOf(int32_t world) const;
    // Where a tier without any required wins would stand.
    int32_t BaseLevel() const;
    void SetLevelWins(int32_t wins);
    void RememberBeatenLevels() { SetStateData("lastKnownBeatenLevels", BeatenLevels()); }

    bool expiredBeforeLevelLoad = false;
};

// A tier.
class AbstractProgressionSubquest : public BaseTBQuestModel {
public:
    virtual int32_t TrackingTierNum() const { return ConfigData<int32_t>("trackingTierNum", 1); }
    virtual int32_t RequiredLevelWins() const { return GetVarsData<int32_t>("requiredLevelWins", 0); }

    static void Describe(TypeDescription<AbstractProgressionSubquest> type);
};

}
