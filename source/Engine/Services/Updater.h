#pragma once

#include "Engine/Services/IUpdateReceiver.h"

namespace Norvex {

// Calls its subscribers in every frame, as long as this object lives. For code that is no component.
class Updater final : public Target, public IUpdater, public IUpdateReceiver {
public:
    Updater();

    void Subscribe(const Callback &callback) override { onUpdate.Add(callback); }
    void Unsubscribe(const Callback &callback) override { onUpdate.Remove(callback); }
    void OnUpdate() override;

private:
    Signal<Updater, float> onUpdate;
};

}
