#pragma once

#include "CommonSdk/Platform/NetworkState.h"
#include "Foundation/Uri.h"
#include "Hostside/Web/ServerRoot.h"

namespace Norvex {

// Whether there is a way to the game's servers: a network connection, or servers on this machine. They may still fail
// to answer.
inline bool IsInternetReachable() {
    return Uri(ServerRoot::Address()).IsLoopback() || Kelvane::CommonSdk::NetworkState::IsReachable();
}

}
