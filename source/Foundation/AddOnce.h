#pragma once

#include "Foundation/Signal.h"

namespace Foundation {

// Adds the handler to the signal. If the signal has it already, only moves it behind the others. For objects that are
// set up again and again, such as popups:
//
//     AddOnce(pass->onPurchaseComplete, {this, &BattlePassPopup::OnPurchaseComplete});
template <typename S>
void AddOnce(S &signal, const typename S::Handler &handler) {
    signal.Remove(handler);
    signal.Add(handler);
}

}
