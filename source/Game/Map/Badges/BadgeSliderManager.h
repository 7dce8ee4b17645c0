#pragma once

#include "Game/Map/Badges/IMapBadge.h"

#include "Hostside/Frames/Routine.h"

#include <map>
#include <memory>
#include <optional>
#include <set>

namespace Tarrowby {

class BadgeManager;

// Lets notices slide out of the badges when the map comes to rest, one at a time from each badge. The configuration
// says how many, how often and in which order. How often each has played is forgotten with the map's screen.
class BadgeSliderManager final : public Target {
public:
    using SliderIds = std::vector<std::string>;

    explicit BadgeSliderManager(BadgeManager &badgeManager) : badgeManager(badgeManager) {}

    // Shortens each notice's cooldown by one. Cooldowns count the player's arrivals on the map.
    void OnMapRefresh();
    void PlaySliders(Action onComplete);
    // For developers: plays these notices, whether they are due or not. The limit of notices at once counts only with
    // forceWithLimit.
    void DebugForceSliders(Action onComplete, SliderIds forcedSliders, bool forceWithLimit);
    // Plays no further notices. Those that have slid out stay there.
    void StopSliders();

    // Whether some badge has a notice with this id, even if it doesn't want to play it now.
    bool IsSliderAvailable(std::string_view sliderId);
    SliderIds GetSortedAvailableSliderIds();
    int32_t GetSliderDisplayCount(std::string_view sliderId) const;
    int32_t GetSliderCooldownLeft(std::string_view sliderId) const;
    void DebugResetCooldownsAndLimits();

private:
    using Counts = std::map<std::string, int32_t, std::less<>>;
    // The indices of the sequences that are still playing. A sequence is the notices of one badge.
    using RunningSequences = std::shared_ptr<std::set<size_t>>;

    void RefreshSliderIdData();
    // Returns the badge whose notice has this id, or null if there is none any more.
    IBadgeWithSlider *FindBadge(std::string_view sliderId) const;
    bool IsSliderPlayable(std::string_view sliderId) const;
    bool CanShowSlider(std::string_view sliderId, bool isForced) const;
    bool IsSliderPastLimits(std::string_view sliderId) const;
    void MarkSliderDisplayed(const std::string &sliderId);

    SliderIds ChooseSliders(const std::optional<SliderIds> &forcedIds, bool forceWithLimit);
    std::vector<SliderIds> GenerateSliderSequences(const std::optional<SliderIds> &forcedIds, bool forceWithLimit);

    void Play(Action onComplete, std::optional<SliderIds> forcedIds, bool forceWithLimit);
    Routine PlaySlidersRoutine(Action onComplete, std::optional<SliderIds> forcedIds, bool forceWithLimit);
    Routine PlaySliderSequence(RunningSequences running, SliderIds sliderIds, size_t index, bool isForced);
    Routine ShowSlider(std::string sliderId, std::shared_ptr<bool> isOut);
    Routine HideSlider(std::string sliderId);
    void ReportTimeOut(const std::string &sliderId) const;

    // The badge manager, which owns this object.
    BadgeManager &badgeManager;
    std::map<std::string, std::string, std::less<>> sliderIdsToBadgeIds;
    Counts sliderDisplayCounts;
    Counts sliderRemainingCooldown;
    Routine sliderRoutine;
    std::vector<Routine> sliderSequenceRoutines;
};

}
