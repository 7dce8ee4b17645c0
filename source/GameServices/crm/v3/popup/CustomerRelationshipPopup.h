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
    // It covers the object, and its content is scaled along.
    bool scaleWithinParent = true;
    // The shape of the screen chooses the side that it is scaled by; else the last one says whether that is the width.
    bool autoDetectScaleOrientation = true;
    bool scaleUsingWidth = true;
    // Where a badge on the map shows the popup that it opens, and how; without options as itself.
    Ref<Hostside::SceneObject> linkedActionParent;
    std::shared_ptr<const PopupAttachmentOptions> linkedActionOptions;
};

// The popup of a campaign's action, which the campaign service describes.
class CustomerRelationshipPopup {
public:
    virtual ~CustomerRelationshipPopup() = default;

    // Raises one of the first two events.
    virtual void Load() = 0;
    // Once it is ready. With the hidden way to close it, the device's back key works. What is wrong in the description
    // comes out, and leaves nothing on the screen: its action is to be cancelled.
    virtual void Open(bool hiddenCloseEnabled) = 0;
    virtual void Hide() = 0;
    virtual void Show() = 0;
    virtual void Close() = 0;
    // Every element of that id, while it is open.
    virtual void ShowAsset(const OptionalText &assetId) = 0;
    virtual void HideAsset(const OptionalText &assetId) = 0;
    // Before it is opened. The object must outlast that.
    virtual void AttachTo(Hostside::SceneObject &parent, const PopupAttachmentOptions &options) = 0;
    virtual void GoToUrl(const std::string &url) = 0;
    virtual bool HasVideo() const = 0;
    virtual void SetVideoOptions(const VideoOptions &options) = 0;
    virtual void ActivateCurrentOrientation() = 0;

    // The error may be none.
    Signal<CustomerRelationshipPopup, const std::exception_ptr &> OnLoadError;
    Signal<CustomerRelationshipPopup> OnReady;
    Signal<CustomerRelationshipPopup> OnOpen;
    Signal<CustomerRelationshipPopup> OnClose;
    // Who subscribes after it has been opened hears of neither this one nor OnOpen.
    Signal<CustomerRelationshipPopup, const std::string &, const std::vector<RelatedAction> &> OnButtonClicked;

protected:
    template <typename... Args>
    static void Raise(const Signal<CustomerRelationshipPopup, Args...> &event, std::type_identity_t<Args>... args) {
        event.Raise(args...);
    }
};

}
