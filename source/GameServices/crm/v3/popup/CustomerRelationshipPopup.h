#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"

#include <exception>
#include <vector>

namespace Hostside {
class SceneObject;
}

namespace gs::crm::v3::popup {

// What a button asks for: an action by its name, such as "show", and the element that it concerns.
struct RelatedAction {
    std::string action;
    OptionalText targetId;
};

struct VideoOptions {
    float Volume = 0;
};

// How a popup fits into the object that it is attached to.
struct PopupAttachmentOptions {
    // Whether the popup fills its parent, with its content scaled to the parent's size.
    bool scaleWithinParent = true;
    // If true, the shape of the screen decides whether the width or the height gives the scale. If false,
    // scaleUsingWidth decides.
    bool autoDetectScaleOrientation = true;
    bool scaleUsingWidth = true;
    // Only for a badge on the map, which opens a linked popup: the object to attach that popup to, and how it fits in
    // there. Null options stand for the badge's own.
    Ref<Hostside::SceneObject> linkedActionParent;
    std::shared_ptr<const PopupAttachmentOptions> linkedActionOptions;
};

// The popup of a campaign's action, which the campaign service describes.
class CustomerRelationshipPopup {
public:
    virtual ~CustomerRelationshipPopup() = default;

    // Raises OnReady or OnLoadError.
    virtual void Load() = 0;
    // Must come after OnReady. With hiddenCloseEnabled, the device's back key closes the popup. Throws if the popup's
    // data has a mistake. Nothing is shown then, and the caller must cancel the campaign's action.
    virtual void Open(bool hiddenCloseEnabled) = 0;
    virtual void Hide() = 0;
    virtual void Show() = 0;
    virtual void Close() = 0;
    // ShowAsset and HideAsset change every element with this id, while the popup is open.
    virtual void ShowAsset(const OptionalText &assetId) = 0;
    virtual void HideAsset(const OptionalText &assetId) = 0;
    // Must be called before Open. The parent must still exist when Open is called.
    virtual void AttachTo(Hostside::SceneObject &parent, const PopupAttachmentOptions &options) = 0;
    virtual void GoToUrl(const std::string &url) = 0;
    virtual bool HasVideo() const = 0;
    virtual void SetVideoOptions(const VideoOptions &options) = 0;
    virtual void ActivateCurrentOrientation() = 0;

    // The error may be null.
    Signal<CustomerRelationshipPopup, const std::exception_ptr &> OnLoadError;
    Signal<CustomerRelationshipPopup> OnReady;
    Signal<CustomerRelationshipPopup> OnOpen;
    Signal<CustomerRelationshipPopup> OnClose;
    // Raised when a button is clicked. Handlers of OnButtonClicked and OnOpen must be added before Open.
    Signal<CustomerRelationshipPopup, const std::string &, const std::vector<RelatedAction> &> OnButtonClicked;

protected:
    template <typename... Args>
    static void Raise(const Signal<CustomerRelationshipPopup, Args...> &event, std::type_identity_t<Args>... args) {
        event.Raise(args...);
    }
};

}
