/*
 * Plays the notices that slide out of map badges, within limits on how often and how many are
 * shown. A run rebuilds the table from notice ids to badge ids, chooses among the ids and groups
 * them into one sequence per badge; a routine then plays the sequences one by one or overlapping,
 * and calls back when none is running. Badges can vanish during a wait, so the routines carry ids
 * and look the badge up again afterwards. Display counts and cooldowns outlive a run, and
 * cooldowns run down only through OnMapRefresh.
 */
#include "Game/Map/Badges/BadgeSliderManager.h"

#include "Game/Events/ClickEvents.h"
#include "Game/Map/Badges/BadgeManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using Norvex::Services;

// The longest time to wait for a notice to slide out, or to slide in again, in seconds.
static constexpr float maxPlayTime = 3;

static BadgeSliderConfig &Config() { return *Services::Config()->Get<BadgeSliderConfig>(); }

static int32_t CountOf(std::string_view id, const std::map<std::string, int32_t, std::less<>> &counts) {
    const auto found = counts.find(id);
    return found == counts.end() ? 0 : found->second;
}

// --- Available notices ---

void BadgeSliderManager::RefreshSliderIdData() {
    // If two badges offer the same id, the one later in the order of the badge map gets it. Empty
    // ids are left out, so FindBadge finds nothing for them.
    sliderIdsToBadgeIds.clear();
    for (const auto &[badgeId, badge] : badgeManager.ActiveBadgeInstances()) {
        const auto sliding = dynamic_cast<const IBadgeWithSlider *>(badge.Get());
        for (const std::string &id : sliding ? sliding->SliderIds() : SliderIds())
            if (!id.empty())
                sliderIdsToBadgeIds[id] = badgeId;
    }
}

// Combines the table of the last refresh with the current badges, so a badge removed since then
// gives null even though its ids are still in the table.
IBadgeWithSlider *BadgeSliderManager::FindBadge(std::string_view sliderId) const {
    const auto badgeId = sliderIdsToBadgeIds.find(sliderId);
    if (badgeId == sliderIdsToBadgeIds.end())
        return nullptr;
    const auto badge = badgeManager.ActiveBadgeInstances().find(badgeId->second);
    return badge == badgeManager.ActiveBadgeInstances().end() ? nullptr
                                                              : dynamic_cast<IBadgeWithSlider *>(badge->second.Get());
}

bool BadgeSliderManager::IsSliderAvailable(std::string_view sliderId) {
    RefreshSliderIdData();
    return sliderIdsToBadgeIds.contains(sliderId);
}

BadgeSliderManager::SliderIds BadgeSliderManager::GetSortedAvailableSliderIds() {
    RefreshSliderIdData();
    SliderIds ids;
    for (const auto &[id, badgeId] : sliderIdsToBadgeIds)
        ids.push_back(id);
    std::ranges::stable_sort(ids, [&config = Config()](const std::string &one, const std::string &other) {
        return config.BadgeSliderPriorityComparer(one, other) < 0;
    });
    return ids;
}

// --- Limits ---

void BadgeSliderManager::OnMapRefresh() {
    // A cooldown of 2 blocks the notice until the second refresh brings it to 0. The numbers go on
    // below zero, but only those above it block.
    for (auto &[id, refreshes] : sliderRemainingCooldown)
        --refreshes;
    for (const auto &[id, badge] : badgeManager.ActiveBadgeInstances())
        if (const auto sliding = dynamic_cast<IBadgeWithSlider *>(badge.Get()))
            sliding->SetLastSliderIdPlayedInMapReady({});
}

int32_t BadgeSliderManager::GetSliderDisplayCount(std::string_view sliderId) const {
    return CountOf(sliderId, sliderDisplayCounts);
}

int32_t BadgeSliderManager::GetSliderCooldownLeft(std::string_view sliderId) const {
    return CountOf(sliderId, sliderRemainingCooldown);
}

void BadgeSliderManager::DebugResetCooldownsAndLimits() {
    sliderDisplayCounts.clear();
    sliderRemainingCooldown.clear();
}

bool BadgeSliderManager::IsSliderPastLimits(std::string_view sliderId) const {
    // A negative limit means no limit, 0 means that the notice is shown only if forced, and 2
    // blocks it after its second counted display.
    const int32_t limit = Config().GetSliderConfigEntry(sliderId).LimitPerSession;
    return GetSliderCooldownLeft(sliderId) > 0 || (limit >= 0 && GetSliderDisplayCount(sliderId) >= limit);
}

void BadgeSliderManager::MarkSliderDisplayed(const std::string &sliderId) {
    ++sliderDisplayCounts[sliderId];
    sliderRemainingCooldown[sliderId] = std::max(0, Config().GetSliderConfigEntry(sliderId).MapRefreshCooldown);
}

bool BadgeSliderManager::IsSliderPlayable(std::string_view sliderId) const {
    const IBadgeWithSlider *badge = FindBadge(sliderId);
    return badge && badge->IsSliderPlayable(sliderId);
}

bool BadgeSliderManager::CanShowSlider(std::string_view sliderId, bool isForced) const {
    return isForced ? FindBadge(sliderId) != nullptr : IsSliderPlayable(sliderId);
}

// --- Choosing notices ---

BadgeSliderManager::SliderIds BadgeSliderManager::ChooseSliders(const std::optional<SliderIds> &forcedIds,
                                                                bool forceWithLimit) {
    // Needed for forced ids too, as the call also refreshes the table that FindBadge and
    // GenerateSliderSequences read.
    const SliderIds available = GetSortedAvailableSliderIds();
    SliderIds chosen = forcedIds.value_or(available);
    std::erase(chosen, "");
    const BadgeSliderConfig &config = Config();
    const int32_t limit = config.LimitPerExecution;
    const auto isOverLimit = [&chosen, limit] { return limit >= 0 && size_t(limit) < chosen.size(); };
    if (!forcedIds) {
        std::erase_if(chosen, [this](const std::string &id) { return IsSliderPastLimits(id); });
        // Notices that can't be played are dropped here only when places are short, so that they
        // don't take one from a playable notice; otherwise PlaySliderSequence passes over them.
        if (isOverLimit())
            std::erase_if(chosen, [this](const std::string &id) { return !IsSliderPlayable(id); });
    }
    if ((forcedIds && !forceWithLimit) || !isOverLimit())
        return chosen;
    std::ranges::stable_sort(chosen, [&config](const std::string &one, const std::string &other) {
        return config.BadgeSliderPriorityComparer(one, other) < 0;
    });
    const auto isTooMany = [&config](const std::string &id) {
        return !config.GetSliderConfigEntry(id).IgnoresExecutionLimit;
    };
    // With a limit of 2 and A, B, C, D in order of priority, where only D ignores the limit, A, B
    // and D remain. A notice that ignores the limit but stands among the first two still uses up a
    // place.
    chosen.erase(std::remove_if(chosen.begin() + limit, chosen.end(), isTooMany), chosen.end());
    return chosen;
}

std::vector<BadgeSliderManager::SliderIds>
BadgeSliderManager::GenerateSliderSequences(const std::optional<SliderIds> &forcedIds, bool forceWithLimit) {
    const SliderIds chosen = ChooseSliders(forcedIds, forceWithLimit);
    std::vector<std::string> badgeIds;
    for (const std::string &id : chosen) {
        const auto badgeId = sliderIdsToBadgeIds.find(id);
        if (badgeId != sliderIdsToBadgeIds.end() && !std::ranges::count(badgeIds, badgeId->second))
            badgeIds.push_back(badgeId->second);
    }
    std::ranges::stable_sort(badgeIds, [this](const std::string &one, const std::string &other) {
        return badgeManager.BadgePriorityComparer(one, other);
    });

    std::vector<SliderIds> sequences;
    for (const std::string &badgeId : badgeIds) {
        const auto badge =
            dynamic_cast<const IBadgeWithSlider *>(badgeManager.ActiveBadgeInstances().find(badgeId)->second.Get());
        // Within a sequence the badge's own order counts; the priority has only decided which ids
        // were chosen.
        SliderIds sequence = badge ? badge->SliderIds() : SliderIds();
        std::erase_if(sequence, [&chosen](const std::string &id) { return !std::ranges::count(chosen, id); });
        if (!sequence.empty())
            sequences.push_back(std::move(sequence));
    }
    return sequences;
}

// --- Playing ---

void BadgeSliderManager::PlaySliders(Action onComplete) { Play(std::move(onComplete), std::nullopt, false); }

void BadgeSliderManager::DebugForceSliders(Action onComplete, SliderIds forcedSliders, bool forceWithLimit) {
    Play(std::move(onComplete), std::move(forcedSliders), forceWithLimit);
}

void BadgeSliderManager::Play(Action onComplete, std::optional<SliderIds> forcedIds, bool forceWithLimit) {
    // Only one run exists at a time. An earlier one is cut short and doesn't reach its onComplete.
    StopSliders();
    sliderRoutine = Services::Async()->StartRoutine(
        PlaySlidersRoutine(std::move(onComplete), std::move(forcedIds), forceWithLimit));
}

void BadgeSliderManager::StopSliders() {
    sliderRoutine.Stop();
    // Overlapping sequences are started as routines of their own, so each has to be stopped by
    // itself.
    for (const Routine &sequence : std::exchange(sliderSequenceRoutines, {}))
        sequence.Stop();
}

Routine BadgeSliderManager::PlaySlidersRoutine(Action onComplete, std::optional<SliderIds> forcedIds,
                                               bool forceWithLimit) {
    const auto running = std::make_shared<std::set<size_t>>();
    const std::vector<SliderIds> sequences = GenerateSliderSequences(forcedIds, forceWithLimit);
    const float staggerDelay = Config().StaggerDelay;
    for (size_t i = 0; i < sequences.size(); ++i) {
        const Routine sequence = PlaySliderSequence(running, sequences[i], i, forcedIds.has_value());
        // A negative delay plays the sequences one after another, 0 starts them without a pause,
        // and 0.5 leaves half a second between one start and the next.
        if (staggerDelay < 0) {
            co_await sequence;
            continue;
        }
        sliderSequenceRoutines.push_back(Services::Async()->StartRoutine(sequence));
        if (staggerDelay > 0 && running->contains(i))
            co_await WaitForSeconds(staggerDelay);
    }
    while (!running->empty())
        co_await NextFrame();
    onComplete();
}

// The parameters are values, because the routine goes on after the call that made it.
Routine BadgeSliderManager::PlaySliderSequence(RunningSequences running, SliderIds sliderIds, size_t index,
                                               bool isForced) {
    running->insert(index);
    std::string last;
    for (const std::string &id : sliderIds) {
        if (!CanShowSlider(id, isForced))
            continue;
        co_await HideSlider(last);
        // Cleared so that the notice isn't hidden a second time at the end if the check below
        // fails.
        last.clear();
        // Checked again, as hiding the last notice took its time.
        if (!CanShowSlider(id, isForced))
            continue;
        const auto isOut = std::make_shared<bool>(false);
        co_await ShowSlider(id, isOut);
        if (!*isOut)
            continue;
        last = id;
        if (IBadgeWithSlider *badge = FindBadge(id))
            badge->CleanupSlider();
        const float pause = std::max(0.f, Config().GetSliderConfigEntry(id).PauseSeconds);
        co_await WaitForSeconds(pause);
    }
    // The default entry decides this for all notices. The index is erased only after the last
    // notice has been hidden, so the callback of the whole run waits for that too.
    if (!Config().CreateDefaultConfigEntry().LeaveOut)
        co_await HideSlider(last);
    running->erase(index);
}

// Slides the notice into view, and sets isOut if the badge confirms it. Without an answer in time, isOut is set, too,
// but no display is counted.
Routine BadgeSliderManager::ShowSlider(std::string sliderId, std::shared_ptr<bool> isOut) {
    // Unset until the badge answers. The callback shares ownership, since a badge may answer after
    // the time is up and this routine has ended.
    const auto answer = std::make_shared<std::optional<bool>>();
    // Relies on the caller having seen CanShowSlider succeed, with no wait in between, so the
    // badge is there.
    FindBadge(sliderId)->PlaySlideOut(sliderId, [answer](bool isShown) { *answer = isShown; });
    for (float time = 0; !*answer && time < maxPlayTime; time += FrameTime::Delta())
        co_await NextFrame();
    *isOut = answer->value_or(true);
    if (!*answer)
        ReportTimeOut(sliderId);
    // After a refusal or a time-out no cooldown starts, so the notice can be tried again in a
    // later run.
    if (!answer->value_or(false))
        co_return;
    if (IBadgeWithSlider *badge = FindBadge(sliderId))
        badge->SetLastSliderIdPlayedInMapReady(sliderId);
    MarkSliderDisplayed(sliderId);
    BadgeSliderDisplayedEvent event;
    event.itemID = sliderId;
    event.category = "badgeSlider";
    Services::Event()->Dispatch(event);
}

void BadgeSliderManager::ReportTimeOut(const std::string &sliderId) const {
    Norvex::TypedLogger &logger = Services::GetLogger<BadgeSliderManager>();
    const std::string message = Format("Slider with id {0} exceeded max play time of {1}s ", sliderId, maxPlayTime);
    const IBadgeWithSlider *badge = FindBadge(sliderId);
    logger.Log(badge ? Norvex::LogLevel::Error : Norvex::LogLevel::Info, "{0}{1}", message,
               badge ? badge->DebugInfoString() : "but badge has been removed");
}

// Without a badge for the id, as before a sequence has shown its first notice, this returns at
// once. Otherwise the badge gets up to maxPlayTime to answer, and is cleaned up even if it
// doesn't.
Routine BadgeSliderManager::HideSlider(std::string sliderId) {
    IBadgeWithSlider *const badge = FindBadge(sliderId);
    if (!badge)
        co_return;
    const auto isIn = std::make_shared<bool>(false);
    badge->PlaySlideIn([isIn] { *isIn = true; });
    for (float time = 0; !*isIn && time < maxPlayTime; time += FrameTime::Delta())
        co_await NextFrame();
    if (IBadgeWithSlider *still = FindBadge(sliderId))
        still->CleanupSlider();
}

}
