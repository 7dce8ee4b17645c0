#pragma once

#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// A member of a booster's button: shows a tag on it from now until the booster's sale ends.
class BoosterSaleTag : public Target {
public:
    // The tag may be null.
    void Follow(Image *tag, std::string_view boosterName);
    // Stops following the sale; the tag stays as it is.
    void Release();
    bool IsShown() const { return image && image->IsEnabled(); }

private:
    void HandleHappyHourEnded();

    Ref<Image> image;
};

}
