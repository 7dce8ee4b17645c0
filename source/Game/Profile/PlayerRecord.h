#pragma once

#include "WendalPlayerProfileSdk/Player.h"

// A player's profile, with the names that the game uses for its parts.
namespace Tarrowby {

using Kelvane::WendalPlayerProfileSdk::PlayerPtr;
using PlayerProfile = Kelvane::WendalPlayerProfileSdk::Player;

}
