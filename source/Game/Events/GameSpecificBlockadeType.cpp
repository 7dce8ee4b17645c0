/*
 * Ties the game's blockade kinds to their names as text.
 */
#include "Game/Events/GameSpecificBlockadeType.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Each value is a single bit, from 1024 to 32768, so kinds can be combined: StoreProductInput with
// BannerInput gives 9216. A new kind needs a pair here as well.
DESCRIBED_ENUM(GameSpecificBlockadeType, "Tarrowby.GameSpecificBlockadeType",
               {"StoreProductInput", GameSpecificBlockadeType::StoreProductInput},
               {"WelcomePopupInput", GameSpecificBlockadeType::WelcomePopupInput},
               {"DailySpinnerInput", GameSpecificBlockadeType::DailySpinnerInput},
               {"BannerInput", GameSpecificBlockadeType::BannerInput},
               {"BingoReveal", GameSpecificBlockadeType::BingoReveal},
               {"UserInitialized", GameSpecificBlockadeType::UserInitialized})

}
