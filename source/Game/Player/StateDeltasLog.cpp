/*
 * Empties the log, so every delta's count reads 0 again.
 */
#include "Game/Player/StateDeltasLog.h"

#include "Engine/Services/Services.h"
#include "GameServices/Client.h"

namespace Tarrowby {

void StateDeltasLog::Reset() const {
    ClearDictionary();
    Norvex::Services::Client()->Update();
}

}
