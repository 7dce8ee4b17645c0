#include "Game/Events/BoosterEvents.h"
#include "Game/Events/HudEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

// The slots for live events beside the board. Each exists twice: for the upright screen and for the wide one.
namespace Tarrowby {

using Norvex::Services;

// The base of both slots beside the board. They open when a level has loaded, and their content stays when the level
// ends.
class InLevelEventArea : public ScreenOrientedModelBindableObjectManager {
protected:
    void OnCreated() override {
        ScreenOrientedModelBindableObjectManager::OnCreated();
        const auto events = Services::Event();
        events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &InLevelEventArea::OnLevelLoaded);
        events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &InLevelEventArea::OnLevelEnd);
        events->AddEventHandler<MatchGame::LevelLoseEvent>(this, &InLevelEventArea::OnLevelEnd);
        events->AddEventHandler<MatchGame::LevelQuitEvent>(this, &InLevelEventArea::OnLevelEnd);
    }
    bool CanGenerateObjectLayout() const override {
        return levelLoaded && ScreenOrientedModelBindableObjectManager::CanGenerateObjectLayout();
    }
    virtual void OnLevelLoaded() {
        levelLoaded = true;
        RefreshObjectLayout();
    }
    virtual void OnLevelEnd() { levelLoaded = false; }

private:
    bool levelLoaded = false;
};

// The slot for meters that fill while the player plays.
class EventChefMeterManager final : public InLevelEventArea {
public:
    static void Describe(TypeDescription<EventChefMeterManager> type) {
        type.Base<ScreenOrientedModelBindableObjectManager>();
    }
};

// The slot for countdowns. It opens when the player's pet and the boosters have come in. As long as the level lasts,
// other parts of the screen find the slot in the registry of UI components.
class EventInLevelTimerManager final : public InLevelEventArea {
public:
    void Bind() override {
        InLevelEventArea::Bind();
        RegisterComponents();
    }
    // Does nothing until the level is over: a popup that opens may also call this, but the countdowns stay.
    void Unbind() override {
        if (!isLevelOver)
            return;
        UnregisterComponents();
        InLevelEventArea::Unbind();
    }

    static void Describe(TypeDescription<EventInLevelTimerManager> type) {
        type.Base<ScreenOrientedModelBindableObjectManager>();
    }

protected:
    void OnCreated() override {
        InLevelEventArea::OnCreated();
        Services::Event()->AddEventHandler<PreGameBoostersFlowComplete>(
            this, &EventInLevelTimerManager::OnPreGameBoostersFlowComplete);
        Services::Event()->AddEventHandler<GameboardUIAvatarEntranceComplete>(
            this, &EventInLevelTimerManager::OnGameboardUIAvatarEntranceComplete);
    }
    bool CanGenerateObjectLayout() const override {
        return InLevelEventArea::CanGenerateObjectLayout() && gameboardAvatarReady &&
               (boostersReady || BoostersComeLater());
    }
    void OnLevelLoaded() override {
        isLevelOver = false;
        InLevelEventArea::OnLevelLoaded();
    }
    void OnLevelEnd() override {
        InLevelEventArea::OnLevelEnd();
        gameboardAvatarReady = boostersReady = false;
        isLevelOver = true;
    }

private:
    void OnPreGameBoostersFlowComplete() {
        boostersReady = true;
        RefreshObjectLayout();
    }
    void OnGameboardUIAvatarEntranceComplete() {
        gameboardAvatarReady = true;
        RefreshObjectLayout();
    }
    // Whether the boosters enter the board only after some moves.
    static bool BoostersComeLater() {
        const Norvex::ServiceRef<ILevelDataPayload> payload;
        const LevelDefinition *level = payload ? payload->GetLevelDefinition() : nullptr;
        return level && level->modelPrototype.pregameBoostersAtMove > 0;
    }

    ScreenOrientation Orientation() const {
        return isPortrait ? ScreenOrientation::Portrait : ScreenOrientation::LandscapeLeft;
    }
    void RegisterComponents() {
        UnregisterComponents();
        Norvex::UIComponentRegistry &registry =
            Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry();
        registry.Register(*this, Orientation(), UIComponentRegistryKey::InLevelTimerManager);
        registry.Register(*Container()->GetTransform(), Orientation(),
                          UIComponentRegistryKey::InLevelTimerManagerTransform);
    }
    void UnregisterComponents() const {
        Norvex::UIComponentRegistry &registry =
            Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry();
        registry.Unregister(Orientation(), UIComponentRegistryKey::InLevelTimerManager);
        registry.Unregister(Orientation(), UIComponentRegistryKey::InLevelTimerManagerTransform);
    }

    bool gameboardAvatarReady = false;
    bool boostersReady = false;
    bool isLevelOver = false;
};

DESCRIBED_TYPE(EventChefMeterManager, "Tarrowby.EventChefMeterManager")
DESCRIBED_TYPE(EventInLevelTimerManager, "Tarrowby.EventInLevelTimerManager")

}
