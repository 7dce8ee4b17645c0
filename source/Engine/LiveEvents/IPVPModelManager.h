#pragma once

#include "Engine/Utilities/ModelManager.h"

namespace Norvex {

// Keeps the models of the competitions.
class IPVPModelManager : public virtual IModelManager {};

}
