#pragma once

#include "GameServices/async/AsyncOpHelper.h"

namespace gs::display {

// How the player is shown to others: a name, the address of a picture, and data of the game's own.
class DisplayManager {
public:
    virtual ~DisplayManager() = default;

    // If the player has no name, one is made from the client id, if that is known.
    virtual OptionalText DisplayName() const = 0;
    virtual std::string DisplayImage() const = 0;
    virtual Dictionary DisplayData() const = 0;
    // Raised when RefreshDisplay or ChangeDisplay succeeds, even if nothing has changed.
    Signal<DisplayManager> OnDisplayChanged;

    virtual void RefreshDisplay(async::Success success, async::Failure failure) = 0;
    virtual void ChangeDisplay(const OptionalText &name, const OptionalText &url, const Dictionary &data,
                               async::Success success, async::Failure failure) = 0;
    // Fetches other players' names, pictures and data. The result has them by id, under "info".
    virtual void GetDisplayInfo(const List &ids, async::Success success, async::Failure failure) = 0;

protected:
    void RaiseDisplayChanged() { OnDisplayChanged.Raise(); }
};

}
