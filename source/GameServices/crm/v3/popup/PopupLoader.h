#pragma once

#include "GameServices/crm/v3/popup/AssetLoader.h"
#include "GameServices/crm/v3/popup/PopupView.h"

namespace gs::crm::v3::popup {

// Reads the elements of a popup, and loads what they need. Its scene object exists only until that is done.
class PopupLoader final : public Component {
public:
    static void Describe(TypeDescription<PopupLoader> type);

    // --- Set before Load ---

    std::optional<crm::SupportedOrientationsHelper> SupportedOrientationsHelper;
    std::shared_ptr<actions::DisplayableActionHelper> DisplayableActionHelper;
    Dictionary PopupData = nullptr;
    std::shared_ptr<AssetLoader> assetsLoader;

    // Calls onLoaded once, or else onError: for a mistake in the description, or for each asset that fails.
    void Load(const Action &onLoaded, const Delegate<void(const std::exception_ptr &error)> &onError);
    void Unload() const { assetsLoader->Unload(); }

    // Empty if the popup doesn't support the orientation.
    const PopupAssets &PortraitAssets() const { return portraitAssets; }
    const PopupAssets &LandscapeAssets() const { return landscapeAssets; }

private:
    void ParseAssets(bool portrait);
    std::shared_ptr<containers::PopupAsset> ParseAsset(const Dictionary &description, bool portrait) const;
    void Register(const std::shared_ptr<containers::PopupAsset> &asset) const;
    std::string Resolve(const std::string &address) const;

    PopupAssets assets;
    PopupAssets portraitAssets;
    PopupAssets landscapeAssets;
};

}
