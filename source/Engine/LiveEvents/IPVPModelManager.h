#pragma once

#include "Engine/Utilities/ModelManager.h"

namespace Norvex {

// Finds the models of live events in which players compete.
class IPVPModelManager : public virtual IModelManager {};

}
