/*
 * Declares a service that creates a power manager from a definition and holds it, together with
 * the installer that refers to such a definition.
 */
#pragma once

#include "BoardPowers/PowerManager.h"
#include "Game/Powers/IPowerManagerService.h"

#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

class PowerManagerService final : public IPowerManagerService {
public:
    explicit PowerManagerService(const BoardPowers::PowerManagerDefinition &definition)
        : manager(definition.Create()) {}

    BoardPowers::IPowerManager *Manager() const override { return manager.get(); }
    /* Replaces the manager and gives up this service's share in the old one. A raw pointer got
       earlier from Manager() owns nothing, so fetch it again afterwards. */
    void SetManager(std::shared_ptr<BoardPowers::IPowerManager> newManager) { manager = std::move(newManager); }

    static void Describe(TypeDescription<PowerManagerService> type);

private:
    std::shared_ptr<BoardPowers::IPowerManager> manager;
};

class PowerManagerInstaller final : public Norvex::AbstractServiceInstaller<IPowerManagerService, PowerManagerService> {
public:
    static void Describe(TypeDescription<PowerManagerInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    Ref<BoardPowers::PowerManagerDefinition> powerManagerDefinition;
};

}
