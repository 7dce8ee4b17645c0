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

// Places the badges of events on the map: in which column, and in which order. A badge is identified by its model's
// name.
class BadgePlacementConfig final : public Norvex::AbstractConfigRoot {
public:
    // A badge that is not listed comes last on the right.
    BadgePlacement GetBadgePlacement(std::string_view badgeModel) const;
    std::strong_ordering BadgePriorityComparer(std::string_view badge1Model, std::string_view badge2Model) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<BadgePlacementConfig> type);

private:
    // Gives the listed badges their priorities, which count up from start + 1. Returns the last one, or 0 if names is
    // no list.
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
        // How often the notice may play in a session; below 0, without limit.
        int32_t LimitPerSession = 2;
        // How many refreshes of the map pass before the notice plays again.
        int32_t MapRefreshCooldown = 4;
        bool IgnoresExecutionLimit = false;
        // The pause before the next notice of the same sequence.
        float PauseSeconds = 2;
        // Whether the last notice of a sequence stays visible.
        bool LeaveOut = false;
    };

    // How many notices may play at each showing of the map; below 0, any number.
    int32_t LimitPerExecution = 3;
    // The seconds between the starts of two sequences; below 0 each waits for the one before.
    float StaggerDelay = 0.5f;

    // A slider that the configuration doesn't name gets the default entry.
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
