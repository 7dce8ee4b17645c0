#pragma once

#include "Engine/Services/IUpdateReceiver.h"

namespace Norvex {

// Calls for every frame without a component, as long as this lives.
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
