#pragma once

#include <cstdint>

namespace Norvex {

// Something that competes for a place, such as a live event on the map, among the popups or on the welcome screen.
// Smaller numbers come first.
class IPriority {
public:
    virtual ~IPriority() = default;
    virtual int32_t Priority() const = 0;
    virtual int32_t MapBadgePriority() const = 0;
    virtual int32_t PopupPriority() const = 0;
    virtual int32_t WelcomeScreenPriority() const = 0;
};

// Compares objects by one of their priorities, for sorting: std::ranges::stable_sort(models, PriorityComparer()). Null
// pointers come last.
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
