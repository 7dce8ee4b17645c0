#pragma once

#include "Foundation/Object.h"
#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string>
#include <vector>

namespace gs::system {
class SystemServices;
}

// The popups of CustomerRelationshipManagerV2's campaigns. The server describes how they look, and a factory has
// fetched their pictures beforehand.
namespace gs::popup {

class PopupFactory;

struct PopupEventArgs {
    // The file that the event is about, as {"asset": URL}; null if there is none.
    Value Data;
};

struct ButtonClickArgs {
    std::string id;
};

// A campaign's popup, which the scene owns. To show it, subscribe, set the scale, read the size to place it, and call
// show. After the screen has turned, hide, place and show it again. In the end, hide and dispose of it.
//
// Lengths are pixels of the screen from its upper left corner, and include the scale.
class Popup {
public:
    virtual ~Popup() = default;

    virtual void init(PopupFactory &factory, const std::string &eventId, const Dictionary &data,
                      const std::vector<std::string> &files, system::SystemServices &system) = 0;

    Signal<Popup> onPopupShown;
    Signal<Popup, const ButtonClickArgs &> onButtonClick;
    // May be raised within init(), so check isLoaded() before waiting for it.
    Signal<Popup, const PopupEventArgs &> PopupLoaded;
    // Raised if the popup can't be built. It will never show anything.
    Signal<Popup, const PopupEventArgs &> PopupLoadFailed;

    virtual double scale() const = 0;
    virtual void SetScale(double value) = 0;
    virtual int32_t x() const = 0;
    virtual void SetX(int32_t value) = 0;
    virtual int32_t y() const = 0;
    virtual void SetY(int32_t value) = 0;
    virtual int32_t height() const = 0;
    virtual int32_t width() const = 0;

    virtual void click(const std::string &buttonId) = 0;
    virtual void show() = 0;
    virtual void hide() = 0;

    // The description from which the popup is built.
    virtual const Dictionary &data() const = 0;
    // The loaded pictures. The keys are their URLs.
    virtual Dictionary assets() const = 0;
    virtual bool isLoaded() const = 0;
    // Whether the popup shows itself. If not, another part of the game shows it.
    virtual bool hasDisplayObject() const = 0;
    // A popup that is still loading is only destroyed once it has loaded, or failed.
    virtual void Dispose() = 0;

protected:
    void RaiseShown() { onPopupShown.Raise(); }
    void RaiseClick(const ButtonClickArgs &args) { onButtonClick.Raise(args); }
    void RaiseLoaded(const PopupEventArgs &args) { PopupLoaded.Raise(args); }
    void RaiseLoadFailed(const PopupEventArgs &args) { PopupLoadFailed.Raise(args); }
};

}
