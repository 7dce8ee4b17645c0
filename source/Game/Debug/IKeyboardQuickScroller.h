#pragma once

namespace Tarrowby {

// Marks the component that scrolls the list of the debug menu to what is typed.
class IKeyboardQuickScroller {
public:
    virtual ~IKeyboardQuickScroller() = default;
};

}
