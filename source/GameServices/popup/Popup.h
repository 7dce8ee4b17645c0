#pragma once

#include "Foundation/Object.h"
#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string>
#include <vector>

namespace gs::system {
class SystemServices;
}

// The popups of the older campaigns. The server describes how they look, and a factory has fetched their pictures
// beforehand.
namespace gs::popup {

class PopupFactory;

struct PopupEventArgs {
    // Null when a popup has loaded; {"asset": address} when a factory tells of a file.
    Value Data;
};

struct ButtonClickArgs {
    // Of the button.
    std::string id;
};

// It belongs to the scene. Who shows one subscribes, sets its scale, reads its size to place it, and calls show. Where
// the screen has turned, it is hidden, placed and shown again. In the end it is hidden and disposed of.
//
// Lengths are pixels of the screen from its upper left corner, with the scale counted in.
class Popup {
public:
    virtual ~Popup() = default;

    virtual void init(PopupFactory &factory, const std::string &eventId, const Dictionary &data,
                      const std::vector<std::string> &files, system::SystemServices &system) = 0;

    Signal<Popup> onPopupShown;
    Signal<Popup, const ButtonClickArgs &> onButtonClick;
    // Not for one that has loaded within init.
    Signal<Popup, const PopupEventArgs &> PopupLoaded;
    // It can't be built, and will never show anything.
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

    // Its description.
    virtual const Dictionary &data() const = 0;
    // The loaded pictures by their addresses.
    virtual Dictionary assets() const = 0;
    virtual bool isLoaded() const = 0;
    // Without one, other parts of the game show it.
    virtual bool hasDisplayObject() const = 0;
    // One that is still loading ends once it has loaded, or failed.
    virtual void Dispose() = 0;

protected:
    void RaiseShown() { onPopupShown.Raise(); }
    void RaiseClick(const ButtonClickArgs &args) { onButtonClick.Raise(args); }
    void RaiseLoaded(const PopupEventArgs &args) { PopupLoaded.Raise(args); }
    void RaiseLoadFailed(const PopupEventArgs &args) { PopupLoadFailed.Raise(args); }
};

}
