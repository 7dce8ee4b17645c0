#pragma once

#include <cstdint>

namespace Norvex {

// Something that competes for a place: on the map, among the popups, on the welcome screen. Smaller numbers come first.
class IPriority {
public:
    virtual ~IPriority() = default;
    virtual int32_t Priority() const = 0;
    virtual int32_t MapBadgePriority() const = 0;
    virtual int32_t PopupPriority() const = 0;
    virtual int32_t WelcomeScreenPriority() const = 0;
};

// An order by one of these numbers, for sorting: std::ranges::stable_sort(models, PriorityComparer()). What has no
// priority is given as none and comes last.
template <int32_t (IPriority::*number)() const>
struct PriorityOrder {
    bool operator()(const IPriority *x, const IPriority *y) const {
        return x && (!y || (x->*number)() < (y->*number)());
    }
};
using PriorityComparer = PriorityOrder<&IPriority::Priority>;
using PopupPriorityComparer = PriorityOrder<&IPriority::PopupPriority>;
using WelcomeScreenPriorityComparer = PriorityOrder<&IPriority::WelcomeScreenPriority>;

}
