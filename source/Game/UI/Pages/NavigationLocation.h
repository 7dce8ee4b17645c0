#pragma once

#include "Foundation/Signal.h"

#include <memory>
#include <string>

// The pages of a screen, and the tabs that lead to them. A location is a page with its tab, and has a name.
namespace Tarrowby {

// The base of data that a caller passes to the page that it opens.
class ILocationNavigationContext {
public:
    virtual ~ILocationNavigationContext() = default;
};
using NavigationContext = std::shared_ptr<ILocationNavigationContext>;

class INavigationPage {
public:
    virtual ~INavigationPage() = default;

    virtual void SetNavigationLocation(const std::string &locId) = 0;
    // Called when a drag brings the page into view, with the page's index.
    virtual void ScrollTowardView(int index) = 0;
    // Called when the scroll to this page begins. ScrolledIntoView is called at the scroll's end, and ScrolledOutOfView
    // when a scroll to another page begins.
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
