#pragma once

namespace Norvex {

// Has all that the client remembers written to this device before it returns, as at a pause. Whether that succeeded.
bool WriteClientStore();

}
