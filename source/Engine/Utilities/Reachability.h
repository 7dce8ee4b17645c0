#pragma once

#include "CommonSdk/Platform/NetworkState.h"
#include "Foundation/Uri.h"
#include "Hostside/Web/ServerRoot.h"

namespace Norvex {

// Whether there is a way to the game's servers, answer they or not: this machine has a network, or they run on it.
inline bool IsInternetReachable() {
    return Uri(ServerRoot::Address()).IsLoopback() || Kelvane::CommonSdk::NetworkState::IsReachable();
}

}
