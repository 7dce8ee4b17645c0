#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace Tarrowby {

class ILevels;

// The worlds of levels: the main map, and those beside it.
struct WorldType {
    enum Id : int32_t {
        DEFAULT = 0,
        BISCANE_WALK = 100,
        RAINBOW_RUN = 101,
        TIER_CHALLENGE = 102,
        FLEXIBLE_SIDE_CONTENT = 103
    };
};

// How far the player has come in one world of levels. Levels and episodes are numbered from 1. The default
// implementations are for a world with a single episode.
class ILevelProgression {
public:
    virtual ~ILevelProgression() = default;

    // Which world this is: a WorldType.
    virtual int32_t Type() const = 0;
    // The level that is being played, or was last.
    virtual int32_t CurrentLevel() const = 0;
    virtual void SetCurrentLevel(int32_t value) = 0;
    // The number under which the current level is reported.
    virtual int32_t LevelId() const { return CurrentLevel(); }
    // The highest level that the player may play.
    virtual int32_t UnlockedLevel() const = 0;
    virtual void SetUnlockedLevel(int32_t value) = 0;
    virtual int32_t UnlockedEpisode() const { return 1; }

    virtual int32_t MinLevel() const { return 1; }
    virtual int32_t MaxLevel() const = 0;
    virtual int32_t MinEpisode() const { return 1; }
    virtual int32_t MaxEpisode() const { return 1; }
    virtual int32_t GetEpisodeFromLevel(int32_t level) const { return 1; }
    // The first and the last level.
    virtual std::pair<int32_t, int32_t> GetEpisodeLevelRange(int32_t episode) const { return {1, MaxLevel()}; }
    int32_t GetLastEpisodeLevelFromLevel(int32_t level) const {
        return GetEpisodeLevelRange(GetEpisodeFromLevel(level)).second;
    }

    // The asset of the level's definition; empty where there is none.
    virtual std::string GetLevelBundleMapping(int32_t level) const = 0;
    // The results of the levels.
    virtual ILevels &Levels() const = 0;
};

// The progression of the world that the player is in. It also enters the result of every level that is played into the
// level's record and the statistics.
class ILevelProgressionManager : public ILevelProgression {
public:
    virtual ILevelProgression &CurrentModel() const = 0;
    // Returns the progression of this WorldType; null if it has none, such as FLEXIBLE_SIDE_CONTENT.
    virtual ILevelProgression *GetModel(int32_t type) const = 0;
    // Whether the player is in the world of an event. The rainbow run doesn't count.
    bool IsSideContentActive() const { return Type() != WorldType::DEFAULT && Type() != WorldType::RAINBOW_RUN; }

    // Takes the player to the world of this type. With firstLoad this is done even if he is there already, and
    // analytics isn't told.
    virtual void SwitchModel(int32_t type, bool firstLoad, bool withIslandTransition) = 0;
    virtual void SwitchToFlexibleSideContent(const std::string &eventId, bool firstLoad, bool showLoading) = 0;
    virtual void ReturnToFlexibleSideContentCanvas() = 0;
    // Switches to the main map, or at the end of the content to the rainbow run.
    virtual void Reset() = 0;

    // Whether MarkLevelAttempted was called for the loaded level.
    virtual bool LevelAttempted() const = 0;
    // Counts an attempt at the level. Called once it is loaded, before the event LevelLoadComplete.
    virtual void MarkLevelAttempted(int32_t level) = 0;
};

}
