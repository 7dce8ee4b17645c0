#pragma once

#include "Game/EventKit/Popups/IEventPopupTraits.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/Map/Island/MapProgression.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

struct DebugLevelChange;

// The base class of events that put rewards along the map, such as the milestones. Each tier is a sub-quest, completed
// by winning a number of levels after the event's start. Its icon stands on the tier's level, or at the map's edge if
// that level is on a later island. Subclasses add the pictures.
class AbstractProgressionQuest : public BaseTBQuestModel,
                                 public IEventFTUE,
                                 public IComingSoon,
                                 public IFinalPopup,
                                 public IOnMapProgression {
public:
    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    // Also deletes the saved progress of an earlier run.
    void Activate() override;

    // --- What designers set ---

    virtual int32_t UnlockLevelDisplay() const { return ConfigData<int32_t>("unlockLevel", 0); }
    // The teaser is shown from this level on until the event unlocks, once in every PreUnlockLevelPeriod levels.
    // PreUnlockStart and PreUnlockEnd are in Unix seconds; 0 means no limit.
    virtual int32_t PreUnlockLevel() const { return ConfigData<int32_t>("preUnlockMinLevel", 0); }
    virtual int32_t PreUnlockLevelPeriod() const { return ConfigData<int32_t>("preUnlockPeriod", 1); }
    virtual int64_t PreUnlockStart() const { return ConfigData<int64_t>("preUnlockStartSeconds", 0); }
    virtual int64_t PreUnlockEnd() const { return ConfigData<int64_t>("preUnlockEndSeconds", 0); }
    virtual int32_t FTUECooldownHours() const { return ConfigData<int32_t>("FTUECooldownHours", 0); }
    bool ShowAllIcons() const override { return ConfigData<bool>("showAllIcons", true); }
    virtual bool NextMapShine() const { return ConfigData<bool>("nextMapShine", true); }
    virtual bool UsingUnlockLevelForProgress() const { return ConfigData<bool>("usingUnlockLevelForProgress", false); }

    // --- Progress ---

    // Includes the levels won before the event began.
    virtual int32_t BeatenLevels() const { return StartBeatenLevels() + LevelWins(); }
    int32_t StartBeatenLevels() const { return GetStateData<int32_t>("startBeatenLevels", 0); }
    int32_t LevelWins() const { return GetStateData<int32_t>("levelWins", 0); }
    int32_t Tiers() const { return int32_t(SubQuestIds().size()); }
    // Counts from 0; -1 means that no tier is completed.
    int32_t GetLastCompletedTier() const;
    // The tier that the icon at the map's edge stands for. OffMapSubquest is its quest, or null.
    int32_t OffMapTier() const;
    const BaseTBQuestModel *OffMapSubquest() const;
    int32_t TierForLevel(int32_t level) const;
    // The level of the next reward, or 0.
    int32_t NextRewardLevel() const;

    // --- What the player is shown ---

    bool CanShowForLevel(int32_t level, bool isLevelingUp) const override;
    bool CanShowForIsland(int32_t island) const;
    bool IsFinalIsland() const;
    // Returns false when the guide is due. That call also begins the next cooldown, so the following calls return true.
    bool HasShownFTUE() const override;
    void SetHasShownFTUE(bool has) override;
    // Returns true only once for each level.
    bool CanShowComingSoon() const override;
    bool CanShowFinalPopup() const override;
    void SetCanShowFinalPopup(bool can) override { SetStateData("finalPopupSeen", !can); }
    virtual WeakReference MapSprite(int32_t tier) const = 0;
    // Empty if the event has no such picture.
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
    // The tiers that have a model, in order.
    std::vector<BaseTBQuestModel *> SubQuests() const;
    bool IsRainbowRun() const;
    int32_t UnlockedLevelOf(int32_t world) const;
    // The level from which wins are counted. A tier that requires 5 wins has its icon on the map 5 levels further on.
    int32_t BaseLevel() const;
    void SetLevelWins(int32_t wins);
    void RememberBeatenLevels() { SetStateData("lastKnownBeatenLevels", BeatenLevels()); }

    bool expiredBeforeLevelLoad = false;
};

// One tier of an AbstractProgressionQuest.
class AbstractProgressionSubquest : public BaseTBQuestModel {
public:
    virtual int32_t TrackingTierNum() const { return ConfigData<int32_t>("trackingTierNum", 1); }
    virtual int32_t RequiredLevelWins() const { return GetVarsData<int32_t>("requiredLevelWins", 0); }

    static void Describe(TypeDescription<AbstractProgressionSubquest> type);
};

}
