#pragma once

#include "Engine/Utilities/Validators.h"

namespace Tarrowby {

// Holds if the level is played on a board of the second engine.
class PlaysOnValidator final : public Norvex::AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<PlaysOnValidator> type);
};

}
