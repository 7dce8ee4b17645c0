#pragma once

#include "Engine/Assets/IAssetStrategy.h"
#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

#include <map>

namespace Tarrowby {

// The look of the season. The live configuration schedules themes, and names a bundle for each themed feature. The
// bundle holds the feature's container: a data asset with the pictures, colours and templates that replace the usual
// ones.
//
//     themes->LoadThemeDataContainer<StoreBundleThemeData>(Delegate(this, &BundleView::ShowTheme));
//
// Components derive from AbstractThemeBinder instead.
class IThemeService {
public:
    using Priority = Norvex::AssetLoadPriority;

    virtual ~IThemeService() = default;

    virtual bool IsThemeActive() const = 0;
    // Whether all bundles of the theme are on the device.
    virtual bool IsThemeDataReady() const = 0;
    // Whether the theme has data of this class, such as "WelcomeScreenThemeData".
    virtual bool ThemeDataMappingExists(const std::string &key) const = 0;
    // Loads the theme's container of this class. Calls back at once or later, with null if the usual look is to be
    // shown.
    template <typename T>
    void LoadThemeDataContainer(Delegate<void(T *container)> callback, Priority priority = Priority::Normal) {
        LoadContainer(Type::Of<T>(), [callback](DataAsset *asset) { callback(dynamic_cast<T *>(asset)); }, priority);
    }

    // Raises OnThemeDataChanged if the theme has changed since the last call. Called at moments when the look may
    // change, such as between levels.
    virtual void UpdateTheme() = 0;
    // Raised when the theme has changed. The argument tells whether the player sees it for the first time.
    Signal<IThemeService, bool> OnThemeDataChanged;

    // In Unix seconds. At the end time the theme is over, or the next one begins.
    virtual int32_t ThemeStartTime() const = 0;
    virtual int32_t ThemeEndTime() const = 0;
    virtual std::string ThemeName() const = 0;
    // Whether each bundle of the theme has been downloaded.
    virtual const std::map<std::string, bool> &CurrentThemeBundleStatus() const = 0;

protected:
    using ContainerCallback = Delegate<void(DataAsset *container)>;

    virtual void LoadContainer(const Type &type, const ContainerCallback &callback, Priority priority) = 0;
    void RaiseThemeDataChanged(bool isSeenFirstTime) { OnThemeDataChanged.Raise(isSeenFirstTime); }
};

}
