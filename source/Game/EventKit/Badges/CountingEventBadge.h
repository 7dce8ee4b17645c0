#pragma once

#include "Game/Map/Badges/ModelBadges.h"

#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"

#include <cmath>
#include <optional>

namespace Tarrowby {

// A badge's count, such as "3/10", and the share of the bar that it fills, from 0 to 1.
struct EventBadgeCount {
    int32_t Reached = 0;
    int32_t Goal = 0;
    float Fill = 0;

    // Limits the count to the goal.
    static EventBadgeCount Of(int32_t reached, int32_t goal) {
        reached = std::min(reached, goal);
        return {reached, goal, goal > 0 ? float(reached) / float(goal) : 0};
    }
    // Returns the count for an event that only knows its progress, from 0 to 1.
    static EventBadgeCount OfProgress(float progress, int32_t goal) {
        return {int32_t(std::lrint(progress * float(goal))), goal, progress};
    }
    std::string Text() const { return Format("{0}/{1}", Reached, Goal); }
};

// Shows a count as a text, such as "3/10", and as a bar.
template <std::derived_from<BaseEventBadge> TBase = BaseEventBadge>
class CountingEventBadge : public TBase {
public:
    static void Describe(TypeDescription<CountingEventBadge> type) {
        type.template Base<TBase>()
            .template Field<&CountingEventBadge::fractionComplete>("fractionComplete")
            .template Field<&CountingEventBadge::progressBar>("progressBar");
    }

protected:
    // nullopt leaves the badge as it is.
    virtual std::optional<EventBadgeCount> GetCount() const = 0;
    void UpdateProgress() override {
        const std::optional<EventBadgeCount> count = GetCount();
        if (!count)
            return;
        fractionComplete->SetText(count->Text());
        progressBar->SetFillAmount(count->Fill);
    }

private:
    Ref<Label> fractionComplete;
    Ref<Norvex::FilledSlicedImage> progressBar;
};

// The badge for events of the class T, whose functions "reached" and "goal" tell the count.
template <typename T, int32_t (T::*reached)() const, int32_t (T::*goal)() const>
class EventCountBadge : public CountingEventBadge<> {
public:
    static void Describe(TypeDescription<EventCountBadge> type) { type.template Base<CountingEventBadge<>>(); }

protected:
    std::optional<EventBadgeCount> GetCount() const override {
        const T *event = dynamic_cast<const T *>(EventModel());
        return event ? std::optional(EventBadgeCount::Of((event->*reached)(), (event->*goal)())) : std::nullopt;
    }
};

}
