/*
 * Registers SessionDataStorage in the type description as an implementation of
 * ISessionDataStorage.
 */
#include "Game/Player/SessionDataStorage.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void SessionDataStorage::Describe(TypeDescription<SessionDataStorage> type) { type.Interface<ISessionDataStorage>(); }
DESCRIBED_TYPE(SessionDataStorage, "Tarrowby.SessionDataStorage")

}
