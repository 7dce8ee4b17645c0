#pragma once

#include "GameServices/async/AsyncOpHelper.h"

namespace gs::display {

// How the player is shown to others: a name, the address of a picture, and data of the game's own.
class DisplayManager {
public:
    virtual ~DisplayManager() = default;

    // Without one it is made of the client id, if there is one.
    virtual OptionalText DisplayName() const = 0;
    virtual std::string DisplayImage() const = 0;
    virtual Dictionary DisplayData() const = 0;
    // After every answer to these two, also where nothing has changed.
    Signal<DisplayManager> OnDisplayChanged;

    virtual void RefreshDisplay(async::Success success, async::Failure failure) = 0;
    virtual void ChangeDisplay(const OptionalText &name, const OptionalText &url, const Dictionary &data,
                               async::Success success, async::Failure failure) = 0;
    // Of other players. The success has their records under "info".
    virtual void GetDisplayInfo(const List &ids, async::Success success, async::Failure failure) = 0;

protected:
    void RaiseDisplayChanged() { OnDisplayChanged.Raise(); }
};

}
