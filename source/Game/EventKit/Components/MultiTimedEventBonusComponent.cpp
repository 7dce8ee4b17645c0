/*
 * Finds which of an event's timed bonuses is open, activated or still to come. Each bonus has a
 * window that starts at an offset from the event's start and lasts a set number of seconds. The
 * queries read the windows afresh from the provider's configuration through FindWindow and differ
 * in the rule they pass to it. They find nothing while BonusActivationAllowed is false. Only the
 * index of the activated bonus is stored, through SetActivatedBonusIndex.
 */
#include "Game/EventKit/Components/MultiTimedEventBonusComponent.h"

#include "Game/EventKit/EventSettings.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::TimeFormat;

void MultiTimedEventBonusComponent::SetEventModel(Norvex::IEventModel *model) {
    eventModel = model;
    provider = dynamic_cast<ITimedEventBonusProvider *>(model);
    if (model && !provider)
        throw CastError("Event model " + model->Id() + " does not implement ITimedEventBonusProvider");
}

List MultiTimedEventBonusComponent::BonusesList() const {
    // Null without a provider or a readable list, which FindWindow treats as having no windows.
    return provider ? Lenient<List>(provider->ConfigTree(), "bonuses").value_or(nullptr) : nullptr;
}

template <typename Rule>
std::optional<MultiTimedEventBonusComponent::Window> MultiTimedEventBonusComponent::FindWindow(Rule fits) const {
    const List bonuses = BonusesList();
    for (size_t i = 0; bonuses && i < bonuses.Count(); ++i) {
        const Dictionary settings = bonuses[i].IsDictionary() ? bonuses[i].AsDictionary() : nullptr;
        const auto offset = Lenient<int64_t>(settings, "startTimeOffsetSeconds");
        const auto duration = Lenient<int64_t>(settings, "durationSeconds");
        // An entry lacking either value is skipped but still uses up its index. If entry 0 is
        // incomplete, the next one keeps index 1, so indices always match positions in the
        // configuration.
        if (!offset || !duration)
            continue;
        const Window window{int32_t(i), settings, provider->EventStartTimeSeconds() + *offset, *duration};
        if (fits(window))
            return window;
    }
    return std::nullopt;
}

std::optional<MultiTimedEventBonusComponent::Window> MultiTimedEventBonusComponent::FindOpenWindow() const {
    const int64_t now = TimeFormat::NowCached();
    // The end is exclusive: a window that opens at 1000 for 60 seconds is open from 1000 to 1059
    // and closed at 1060.
    return FindWindow(
        [now](const Window &window) { return window.opens <= now && now < window.opens + window.duration; });
}

std::optional<MultiTimedEventBonusComponent::Window> MultiTimedEventBonusComponent::FindActivatedWindow() const {
    std::optional<Window> open = BonusActivationAllowed() ? FindOpenWindow() : std::nullopt;
    // The stored index may belong to a window that has since closed, so it counts only while that
    // same window is open.
    return open && open->index == ActivatedBonusIndex() ? open : std::nullopt;
}

std::optional<int32_t> MultiTimedEventBonusComponent::TryGetAvailableBonusIndex() const {
    const std::optional<Window> open = BonusActivationAllowed() ? FindOpenWindow() : std::nullopt;
    return open ? std::optional(open->index) : std::nullopt;
}

std::optional<int32_t> MultiTimedEventBonusComponent::TryGetBonusIndexToActivate() const {
    const std::optional<int32_t> open = TryGetAvailableBonusIndex();
    // Empty if no window is open or the open one is already activated, which lets
    // TryActivateBonuses be called repeatedly.
    return open == ActivatedBonusIndex() ? std::nullopt : open;
}

bool MultiTimedEventBonusComponent::TryActivateBonuses() {
    const std::optional<int32_t> index = TryGetBonusIndexToActivate();
    if (index)
        SetActivatedBonusIndex(*index);
    return index.has_value();
}

std::optional<MultiTimedEventBonusComponent::TimeInfo>
MultiTimedEventBonusComponent::TryGetActivatedBonusTimeInfo() const {
    const std::optional<Window> window = FindActivatedWindow();
    if (!window)
        return std::nullopt;
    // For a window from 1000 with a duration of 60, 15 seconds are left at 1045.
    return TimeInfo{window->duration, window->opens + window->duration - TimeFormat::NowCached()};
}

std::optional<int64_t> MultiTimedEventBonusComponent::TryGetShortestTimeUntilNextBonus() const {
    const std::optional<TimeInfo> next = TryGetNextBonusTimeInfo();
    // secondsLeft runs to the end of the next window, so taking off its duration leaves the time
    // until it opens. At 900, a window from 1000 for 60 seconds gives 160 - 60 = 100.
    return next ? std::optional(next->secondsLeft - next->durationSeconds) : std::nullopt;
}

std::optional<MultiTimedEventBonusComponent::TimeInfo> MultiTimedEventBonusComponent::TryGetNextBonusTimeInfo() const {
    const int64_t now = TimeFormat::NowCached();
    const std::optional<Window> next = BonusActivationAllowed()
                                           ? FindWindow([now](const Window &window) { return window.opens > now; })
                                           : std::nullopt;
    return next ? std::optional(TimeInfo{next->duration, next->opens + next->duration - now}) : std::nullopt;
}

void MultiTimedEventBonusComponent::Describe(TypeDescription<MultiTimedEventBonusComponent> type) {
    // These keys must stay the same as those that BonusesList and FindWindow read.
    type.Base<DataAsset>().Mark(EventSettings().Has<List>(
        "bonuses", EventSettings().Has<int64_t>("startTimeOffsetSeconds", "durationSeconds")));
}
DESCRIBED_TYPE(MultiTimedEventBonusComponent, "Tarrowby.MultiTimedEventBonusComponent")

}
