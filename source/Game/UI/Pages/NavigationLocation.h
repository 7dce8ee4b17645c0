#pragma once

#include "Foundation/Signal.h"

#include <memory>
#include <string>

// A location of a paged screen is a page and its tab, with a name.
namespace Tarrowby {

// What a caller has to say to the page that he sends the player to.
class ILocationNavigationContext {
public:
    virtual ~ILocationNavigationContext() = default;
};
using NavigationContext = std::shared_ptr<ILocationNavigationContext>;

class INavigationPage {
public:
    virtual ~INavigationPage() = default;

    virtual void SetNavigationLocation(const std::string &locId) = 0;
    // A drag brings it into view; with its own index.
    virtual void ScrollTowardView(int index) = 0;
    // It has been chosen, and then it has arrived. Another one has been chosen.
    virtual void ScrollIntoView(const NavigationContext &context) = 0;
    virtual void ScrolledIntoView(const NavigationContext &context) = 0;
    virtual void ScrolledOutOfView() = 0;
};

class IToggleGroupedNavigatorButton {
public:
    using ClickCallback = Delegate<void(const std::string &locId, const NavigationContext &context)>;

    virtual ~IToggleGroupedNavigatorButton() = default;

    virtual void SetNavigationLocation(const std::string &locId) = 0;
    virtual void SetOnButtonClicked(ClickCallback callback) = 0;
    virtual void SetNavButtonSelected(bool selected, bool animate) = 0;
    virtual void ToggleDividers(bool leftDividerEnabled, bool rightDividerEnabled) = 0;
};

class INavigationLocation {
public:
    virtual ~INavigationLocation() = default;

    virtual const std::string &LocationId() const = 0;
    virtual INavigationPage &Page() const = 0;
    virtual IToggleGroupedNavigatorButton &Button() const = 0;
};

}
