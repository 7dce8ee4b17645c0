/*
 * Reads the elements of a popup's description into typed objects, each for a single orientation.
 * The constructors chain from PopupAsset down, and subclasses add the values of their own kind.
 * Position, size and picture addresses come through the helper for the given orientation, whereas
 * values such as id, colour and font are read from the element itself and are the same in both.
 * Colours of labels stay text here, as ParseColor isn't called on them.
 */
#include "GameServices/crm/v3/popup/containers/PopupAsset.h"

#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/crm/v3/actions/DisplayableActionHelper.h"

#include <charconv>

namespace gs::crm::v3::popup::containers {

using actions::SaleActionHelper;
using data::Data;

Color ParseColor(std::string_view text, int32_t alpha) {
    const std::string digits = Replace(Replace(text, "0x", ""), "#", "");
    const auto channel = [&](size_t place) {
        uint8_t value = 0;
        const char *start = digits.data() + place;
        // The length is checked first, so from_chars doesn't read past the end. It must also
        // consume both digits: "1G" stops after the first and is refused.
        if (digits.size() < place + 2 || std::from_chars(start, start + 2, value, 16).ptr != start + 2)
            throw FormatError(Format("{0} is no colour", text));
        return float(value) / 255;
    };
    const float red = channel(0);
    const float green = channel(2);
    const float blue = channel(4);
    // "#FF8000" gives red 1, green 128 / 255 and blue 0, with the alpha from the argument. In
    // "#00000096" the last pair is 150, and the argument isn't used.
    return {red, green, blue, digits.size() == 8 ? channel(6) : float(alpha) / 255};
}

// The helper is declared first in the class, so it is ready when the coordinates are read through
// it.
PopupAsset::PopupAsset(const Dictionary &data, bool isPortrait)
    : helper(data), id(Data::Get<std::string>(data, "id")), type(Data::Get<std::string>(data, "type")),
      x(helper.GetValue<int32_t>("x", isPortrait)), y(helper.GetValue<int32_t>("y", isPortrait)),
      height(helper.GetValue<int32_t>("h", isPortrait)), width(helper.GetValue<int32_t>("w", isPortrait)),
      visible(Data::Opt<bool>(data, "visible", true)), isPortrait(isPortrait) {}

// --- Pictures ---

PopupRemoteAsset::PopupRemoteAsset(const Dictionary &data, bool isPortrait)
    : PopupAsset(data, isPortrait), url(helper.GetValue<std::string>("url", isPortrait)) {}

PopupButton::PopupButton(const Dictionary &data, bool isPortrait)
    : PopupImage(data, isPortrait), hitUrl(helper.OptValue<std::string>("hitUrl", isPortrait)),
      overUrl(helper.OptValue<std::string>("overUrl", isPortrait)) {
    if (type != "btn")
        throw APIError("{0} is the incorrect type!", type);
    for (const Value &entry : Data::Get<List>(data, "onClick")) {
        const Dictionary action = Data::As(entry);
        relatedActions.push_back({Data::Get<std::string>(action, "action"), {}});
        // A null target leaves the empty one from the line above.
        if (!ValueAt(action, "targetId").IsNull())
            relatedActions.back().targetId = Data::Get<std::string>(action, "targetId");
    }
}

// Both flags are read outside the orientation's own values, so they hold for both orientations.
PopupVideo::PopupVideo(const Dictionary &data, bool isPortrait)
    : PopupRemoteAsset(data, isPortrait), loop(Data::Opt<bool>(data, "loop", false)),
      muted(Data::Opt<bool>(data, "muted", false)) {}

// --- Labels ---

PopupFontDetail::PopupFontDetail(const Dictionary &data) : color(Data::Get<std::string>(data, "color")) {
    const auto distance = Data::Get<Dictionary>(data, "effectDistance");
    effectDistance = Vector2(float(Data::Get<int32_t>(distance, "x")), float(Data::Get<int32_t>(distance, "y")));
}

PopupFont::PopupFont(const Dictionary &data)
    : url(Data::Get<std::string>(data, "url")), size(Data::Get<int32_t>(data, "size")) {
    if (const auto details = Data::Opt<Dictionary>(data, "outline", nullptr))
        outline.emplace(details);
    if (const auto details = Data::Opt<Dictionary>(data, "shadow", nullptr))
        shadow.emplace(details);
}

PopupTextAsset::PopupTextAsset(const Dictionary &data, bool isPortrait)
    : PopupAsset(data, isPortrait), align(Data::Opt<std::string>(data, "align", "center")),
      color(Data::Get<std::string>(data, "color")), font(Data::Get<Dictionary>(data, "font")) {}

PopupText::PopupText(const Dictionary &data, bool isPortrait) : PopupTextAsset(data, isPortrait) {
    // A virtual call here couldn't reach a subclass's ProcessText, so PopupPrice has to call its
    // own from its own constructor.
    PopupText::ProcessText(data);
}

void PopupText::ProcessText(const Dictionary &data) { text = Data::Get<std::string>(data, "text"); }

static const SaleActionHelper &RequireSale(const actions::DisplayableActionHelper &actionHelper) {
    if (const auto *sale = dynamic_cast<const SaleActionHelper *>(&actionHelper))
        return *sale;
    throw CastError("Only the popup of a sale can show a price");
}

// WithoutText keeps the base from reading "text", since a price is looked up by its "sku" instead.
// ProcessText runs in the body because it needs saleActionHelper, which is bound only after the
// base is built. Only a reference is kept, so the helper must outlive the asset.
PopupPrice::PopupPrice(const Dictionary &data, bool isPortrait, const actions::DisplayableActionHelper &actionHelper)
    : PopupText(data, isPortrait, WithoutText()), saleActionHelper(RequireSale(actionHelper)) {
    PopupPrice::ProcessText(data);
}

void PopupPrice::ProcessText(const Dictionary &data) {
    // If the helper returns no price, the label is empty and no error is thrown.
    text = saleActionHelper.GetPrice(Data::Get<std::string>(data, "sku")).value_or("");
}

PopupTimer::PopupTimer(const Dictionary &data, bool isPortrait)
    : PopupTextAsset(data, isPortrait), format(Data::Get<std::string>(data, "format")),
      timestamp(Data::Get<double>(data, "timestamp")) {}

}
