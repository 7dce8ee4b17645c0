#pragma once

#include "WendalPlayerProfileSdk/Player.h"

// A profile, under the names that the game uses.
namespace Tarrowby {

using Kelvane::WendalPlayerProfileSdk::PlayerPtr;
using PlayerProfile = Kelvane::WendalPlayerProfileSdk::Player;

}
