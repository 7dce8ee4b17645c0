#pragma once

namespace gs::popup {

// Builds the popups that the server describes.
class PopupFactory {
public:
    virtual ~PopupFactory() = default;
};

}
