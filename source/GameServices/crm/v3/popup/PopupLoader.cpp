/*
 * Turns the element list of a popup's description into asset objects and has the asset loader
 * fetch the fonts, pictures and videos they need. Load parses the whole list once for each
 * supported orientation, then registers callbacks that put the fetched resources into their
 * assets. The combined list serves only for registration, while the two lists per orientation hold
 * the same objects for the view. The data, the helpers and the asset loader must be set before
 * Load.
 */
#include "GameServices/crm/v3/popup/PopupLoader.h"

#include "Foundation/Describe.h"
#include "GameServices/crm/v3/actions/DisplayableActionHelper.h"

namespace gs::crm::v3::popup {

using namespace containers;
using data::Data;

void PopupLoader::Load(const Action &onLoaded, const Delegate<void(const std::exception_ptr &error)> &onError) {
    try {
        assets.clear();
        if (SupportedOrientationsHelper->SupportsPortrait())
            ParseAssets(true);
        if (SupportedOrientationsHelper->SupportsLandscape())
            ParseAssets(false);
        for (const auto &asset : assets)
            Register(asset);
    } catch (...) {
        // Parsing and registering come before the load routine starts, so a mistake in a
        // description gives one error and nothing is loaded.
        return onError(std::current_exception());
    }
    assetsLoader->OnLoaded.Add(onLoaded);
    assetsLoader->OnLoadError.Add(onError);
    StartRoutine(assetsLoader->Load());
}

void PopupLoader::ParseAssets(bool portrait) {
    PopupAssets parsed;
    for (const Value &description : Data::Get<List>(PopupData, "assets"))
        parsed.push_back(ParseAsset(Data::As(description), portrait));
    // Copies only the pointers, and must come before the move below, which takes the parsed list
    // away.
    assets.insert(assets.end(), parsed.begin(), parsed.end());
    (portrait ? portraitAssets : landscapeAssets) = std::move(parsed);
}

std::shared_ptr<PopupAsset> PopupLoader::ParseAsset(const Dictionary &description, bool portrait) const {
    const auto type = Data::Get<std::string>(description, "type");
    if (type == "img")
        return std::make_shared<PopupImage>(description, portrait);
    if (type == "txt")
        return std::make_shared<PopupText>(description, portrait);
    if (type == "tmr")
        return std::make_shared<PopupTimer>(description, portrait);
    if (type == "btn")
        return std::make_shared<PopupButton>(description, portrait);
    if (type == "price")
        return std::make_shared<PopupPrice>(description, portrait, *DisplayableActionHelper);
    if (type == "video")
        return std::make_shared<PopupVideo>(description, portrait);
    throw APIError("Type: {0} is an invalid type!", type);
}

std::string PopupLoader::Resolve(const std::string &address) const {
    return DisplayableActionHelper->ResolvePath(address).value_or("");
}

// The callbacks hold shared pointers, so an asset lives at least as long as its callback.
void PopupLoader::Register(const std::shared_ptr<PopupAsset> &asset) const {
    // Catches texts, timers and prices, which all derive from PopupTextAsset.
    if (const auto text = std::dynamic_pointer_cast<PopupTextAsset>(asset))
        return assetsLoader->AddFont(text->font.url, [text](Font &font) { text->font.font = &font; });
    if (const auto video = std::dynamic_pointer_cast<PopupVideo>(asset))
        return assetsLoader->AddVideo(video->url, [video](VideoPlayer &player) { video->player = &player; });

    // Only pictures are left here, since ParseAsset makes no other kinds. A button is also a
    // PopupImage and gets its normal picture this way.
    const auto image = std::dynamic_pointer_cast<PopupImage>(asset);
    assetsLoader->AddSprite(Resolve(image->url), [image](Sprite &sprite) { image->imageSprite = &sprite; });
    const auto button = std::dynamic_pointer_cast<PopupButton>(asset);
    if (button && !button->hitUrl.empty())
        assetsLoader->AddSprite(Resolve(button->hitUrl), [button](Sprite &sprite) { button->hitSprite = &sprite; });
    if (button && !button->overUrl.empty())
        assetsLoader->AddSprite(Resolve(button->overUrl), [button](Sprite &sprite) { button->overSprite = &sprite; });
}

void PopupLoader::Describe(TypeDescription<PopupLoader> type) { type.Base<Component>(); }
DESCRIBED_TYPE(PopupLoader, "gs.crm.v3.popup.PopupLoader")

}
