#pragma once

#include "Engine/Utilities/Validators.h"

namespace Tarrowby {

// Whether to ask the player to link a sign-in, so that the progress is safe.
class LinkPopupValidator final : public Norvex::AssetValidator {
public:
    static bool ShouldPromptSocialConnect();
    bool IsValid() override { return ShouldPromptSocialConnect(); }

    static void Describe(TypeDescription<LinkPopupValidator> type);
};

}
