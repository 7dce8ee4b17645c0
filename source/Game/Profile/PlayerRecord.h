#pragma once

#include "WendalPlayerProfileSdk/Player.h"

// Short names for the types of players' profiles.
namespace Tarrowby {

using Kelvane::WendalPlayerProfileSdk::PlayerPtr;
using PlayerProfile = Kelvane::WendalPlayerProfileSdk::Player;

}
