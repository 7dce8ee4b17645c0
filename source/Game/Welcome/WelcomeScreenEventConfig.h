#pragma once

#include "Foundation/Asset.h"

namespace Tarrowby {

// A component of an event or achievement that puts it on the welcome screen, and says how its tile looks there.
class WelcomeScreenEventConfig final : public DataAsset {
public:
    // The key of the tile's template: a WelcomeEventType.
    std::string tileType;
    std::string tileTitleKey;
    std::string eventBackgroundImageKey;
    std::string eventBannerImage;

    std::string GetTranslatedTitle() const;

    static void Describe(TypeDescription<WelcomeScreenEventConfig> type);
};

}
