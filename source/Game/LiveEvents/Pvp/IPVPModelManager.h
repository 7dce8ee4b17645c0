#pragma once

#include "Engine/Utilities/ModelManager.h"

namespace Tarrowby {

// Keeps the models of the competitions.
class IPVPModelManager : public virtual Norvex::IModelManager {};

}
