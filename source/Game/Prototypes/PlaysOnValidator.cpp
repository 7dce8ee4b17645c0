/*
 * Passes only when a level manager is available and reports the level type NEW_ENGINE; without
 * that service the answer is false rather than an error.
 */
#include "Game/Prototypes/PlaysOnValidator.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Tarrowby {

bool PlaysOnValidator::IsValid() {
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    return levels && levels->GetLevelType() == MatchGame::LevelType::NEW_ENGINE;
}

void PlaysOnValidator::Describe(TypeDescription<PlaysOnValidator> type) { type.Base<AssetValidator>(); }
DESCRIBED_TYPE(PlaysOnValidator, "Tarrowby.PlaysOnValidator")

}
