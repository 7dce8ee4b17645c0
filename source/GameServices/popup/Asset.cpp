#include "GameServices/popup/Asset.h"

#include "GameServices/data/Data.h"
#include "Hostside/Drawing/Texture.h"

namespace gs::popup {

using data::Data;

BaseAsset::BaseAsset(PopupFactory &popupFactory, const Dictionary &data, double scale)
    : popupFactory(popupFactory), url(Data::Get<std::string>(data, "url")) {
    _scale = scale;
    _x = Data::Opt<int32_t>(data, "x", 0);
    _y = Data::Opt<int32_t>(data, "y", 0);
    _width = Data::Opt<int32_t>(data, "width", -1);
    _height = Data::Opt<int32_t>(data, "height", -1);
    if (_width != -1 && _height != -1)
        return;
    const Texture &picture = Require(TextureOf(url), "loaded picture");
    _width = picture.Width();
    _height = picture.Height();
}

Button::Button(PopupFactory &popupFactory, const Dictionary &data, double scale)
    : BaseAsset(popupFactory, data, scale), _id(Data::Get<std::string>(data, "id")),
      hitUrl(Data::Opt<std::string>(data, "hitUrl", "")), overUrl(Data::Opt<std::string>(data, "overUrl", "")) {}

Texture *Button::Shown(SelectionState state) const {
    if (state == SelectionState::Pressed && !hitUrl.empty())
        return TextureOf(hitUrl);
    if (state == SelectionState::Highlighted && !overUrl.empty())
        return TextureOf(overUrl);
    return TextureOf(url);
}

void Button::Dispose() {
    for (const std::string &address : {url, hitUrl, overUrl}) {
        if (!address.empty())
            popupFactory.unloadFile(address);
    }
}

}
