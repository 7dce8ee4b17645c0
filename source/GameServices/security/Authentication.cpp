/*
 * Describes the authentication that signs nothing, naming no constructor parameters for it.
 */
#include "GameServices/security/Authentication.h"

#include "Foundation/Describe.h"

namespace gs::security {

void NullAuthentication::Describe(TypeDescription<NullAuthentication>) {}
DESCRIBED_TYPE(NullAuthentication, "gs.security.NullAuthentication")

}
