#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

#include <compare>

namespace Tarrowby {

enum class HudArea : int32_t { LEFT, RIGHT };

struct BadgePlacement {
    HudArea HudLocation = HudArea::LEFT;
    // The lowest comes first.
    int32_t Priority = 0;

    bool operator==(const BadgePlacement &) const = default;
};

// In which column of the map, and in which order, the badges of events stand. They go by the names of their models.
class BadgePlacementConfig final : public Norvex::AbstractConfigRoot {
public:
    // One that is not listed comes last on the right.
    BadgePlacement GetBadgePlacement(std::string_view badgeModel) const;
    std::strong_ordering BadgePriorityComparer(std::string_view badge1Model, std::string_view badge2Model) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<BadgePlacementConfig> type);

private:
    // Answers the last number that it gave, or 0 where there is no list.
    int32_t NumberColumn(const Value *names, HudArea area, int32_t start);

    Norvex::ConfigMap<BadgePlacement> badgePlacements;
    int32_t lowestRightPriority = 0;
};

// The notices that slide out of the badges: which come first, how often and for how long.
class BadgeSliderConfig final : public Norvex::AbstractConfigRoot {
public:
    struct BadgeSliderConfigEntry {
        // The highest comes first.
        int32_t Priority = -1;
        // Below 0 there is no limit.
        int32_t LimitPerSession = 2;
        // So many refreshes of the map pass before it plays again.
        int32_t MapRefreshCooldown = 4;
        bool IgnoresExecutionLimit = false;
        // Before the next one of its sequence.
        float PauseSeconds = 2;
        // As the last of a sequence it stays out.
        bool LeaveOut = false;
    };

    // For each showing of the map; below 0 there is no limit.
    int32_t LimitPerExecution = 3;
    // The seconds between the starts of two sequences; below 0 each waits for the one before.
    float StaggerDelay = 0.5f;

    // The default one for a slider that the configuration doesn't name.
    BadgeSliderConfigEntry GetSliderConfigEntry(std::string_view sliderId) const;
    BadgeSliderConfigEntry CreateDefaultConfigEntry() const { return defaultEntry; }
    int32_t GetSliderPriority(std::string_view sliderId) const { return GetSliderConfigEntry(sliderId).Priority; }
    std::vector<std::string> GetSortedSliderIdList() const;
    std::strong_ordering BadgeSliderPriorityComparer(std::string_view slider1Id, std::string_view slider2Id) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<BadgeSliderConfig> type);

private:
    void ReadPriorities(const Value &ids);
    void ReadSliders(const Value &sliders);
    BadgeSliderConfigEntry &EntryFor(const std::string &sliderId);

    BadgeSliderConfigEntry defaultEntry;
    Norvex::ConfigMap<BadgeSliderConfigEntry> badgeSliderConfigs;
};

}
