/*
 * Lets a popup tell its listeners, through a signal that derived classes raise, that its
 * explanation is over.
 */
#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

class IPastryClassPopup {
public:
    virtual ~IPastryClassPopup() = default;

    // It has explained everything.
    Signal<IPastryClassPopup> onShowInfoEnd;

protected:
    void RaiseShowInfoEnd() { onShowInfoEnd.Raise(); }
};

}
