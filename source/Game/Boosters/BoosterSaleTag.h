#pragma once

#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// Shows a tag on a booster's button until the booster's sale ends. A sale that begins after Follow isn't noticed.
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
