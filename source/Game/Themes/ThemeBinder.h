#pragma once

#include "Game/Themes/IThemeService.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ComponentBinder.h"

// Two ways to use a theme's data: in a component, and in other code.
namespace Tarrowby {

// The base of components that change a screen's look. A new theme shows when the screen is bound the next time.
template <typename T>
class AbstractThemeBinder : public Norvex::AbstractBindableComponent {
public:
    void Bind() override {
        if (themeDataContainer || !themeService)
            Apply(themeDataContainer.Get());
        else
            LoadThemeData(Delegate(this, &AbstractThemeBinder::Apply));
    }
    void Unbind() override {}

protected:
    void OnCreated() override {
        AbstractBindableComponent::OnCreated();
        if (themeService)
            themeService->OnThemeDataChanged.Add({this, [this](bool) { themeDataContainer = nullptr; }});
    }
    virtual void LoadThemeData(Delegate<void(T *)> callback) { themeService->LoadThemeDataContainer<T>(callback); }
    // Shows the look of the theme, or the usual one for null.
    virtual void BindThemeData(T *themeData) = 0;

    Norvex::ServiceRef<IThemeService> themeService;

private:
    void Apply(T *container) {
        themeDataContainer = container;
        BindThemeData(themeService && themeService->IsThemeActive() ? container : nullptr);
    }

    Ref<T> themeDataContainer;
};

// Loads a theme's container for code that isn't a component. Once ThemeData is set, it stays, even if the theme
// changes.
template <typename T>
class ThemeDataAccessor : public Target {
public:
    T *ThemeData() const { return themeData.Get(); }

    // Loads the container for a later TryAssignAlreadyLoadedTheme.
    void TryLoadOnly() { Load(false); }
    void TryLoadAndAssignWhenLoaded() { Load(true); }
    void TryAssignAlreadyLoadedTheme() {
        if (!themeData)
            themeData = loadedThemeData;
    }

private:
    void Load(bool assigns) {
        const Norvex::ServiceRef<IThemeService> themes;
        if (themeData || !themes)
            return;
        const auto keep = [this, assigns](T *container) {
            loadedThemeData = container;
            if (assigns)
                themeData = container;
        };
        themes->LoadThemeDataContainer<T>({this, keep});
    }

    Ref<T> themeData;
    Ref<T> loadedThemeData;
};

}
