#pragma once

#include "Engine/Assets/Bundles/BundleManifest.h"
#include "Engine/Assets/TextAsset.h"
#include "Foundation/Geometry.h"
#include "Hostside/Drawing/Sprite.h"
#include "LevelEditor/Configuration/IPexlarConfig.h"
#include "LevelEditor/Configuration/PexlarAbstractConfig.h"
#include "LevelEditor/Configuration/TavroTimings.h"

#include <concepts>
#include <map>

namespace Hostside {
class SceneObject;
}

namespace LevelEditor {

class AbstractInspectorController;
class PexlarHotKeyMappingDefinition;
class SaveUndoHelper;
class UserSettingsDefinition;

// A user's roles, as bits.
enum class UserRole : int32_t {
    None = 0,
    Dev = 1,
    Artist = 2,
    QA = 4,
    Producer = 8,
    PM = 16,
    LevelDesigner = 32,
    PowersDesigner = 64,
    NarrativeDesigner = 128,
    SystemsDesigner = 256
};
// What the workbench may do with the assets of a type: bits.
enum class AssetEditCapability : int32_t {
    None = 0,
    Inspectable = 1,
    Create = 2,
    Delete = 4,
    Rename = 8,
    Duplicate = 16,
    Move = 32,
    Searchable = 64,
    Embeddable_Board = 65536,
    Embeddable_Level = 131072
};
template <typename E>
concept EditorFlags = std::same_as<E, UserRole> || std::same_as<E, AssetEditCapability>;
template <EditorFlags E>
constexpr E operator|(E a, E b) {
    return E(int32_t(a) | int32_t(b));
}
// Whether a and b share a bit.
template <EditorFlags E>
constexpr bool operator&(E a, E b) {
    return (int32_t(a) & int32_t(b)) != 0;
}
// Combines the bits of a list, the form in which designers write them.
template <EditorFlags E>
constexpr E Combined(const std::vector<E> &list) {
    E all = E::None;
    for (const E one : list)
        all = all | one;
    return all;
}

struct RootDirectoryInfo {
    bool active = true;
    std::vector<UserRole> availableTo;
    std::string directoryName;
    bool isWorkspace = false;
    Ref<Sprite> folderIcon;

    bool IsAvailableTo(UserRole roles) const { return Combined(availableTo) & roles; }

    static void Describe(TypeDescription<RootDirectoryInfo> type);
};

struct AssetTypeInfo {
    static constexpr std::string_view FOLDER_ASSET_NAME = "folder";

    // The short name of the class.
    std::string assetType;
    std::string typeNamespace;
    std::string assemblyName;
    std::vector<UserRole> availableTo;
    std::string displayName;
    std::string defaultAssetName;
    std::vector<AssetEditCapability> editCapability;
    // New assets are copies of one of these; the first is the default.
    std::vector<Ref<DataAsset>> assetTemplates;
    Ref<Norvex::TextAsset> releaseNotes;
    // How many parts of this type one asset can have; -1 for any number.
    int32_t maxToCreate = -1;
    Ref<Sprite> icon;
    bool canBeSubAsset = false;
    Ref<AbstractInspectorController> inspector;
    PexlarFuncRPC addDeletePostProcessor;
    PexlarFuncRPC preDeletePostProcessor;
    // One character each.
    std::vector<std::string> allowedPunctuations;
    bool useDefaultAllowedPunctuationIfNoneSpecified = true;

    std::string AssetFilterStr() const { return "t:" + assetType; }
    bool IsFolder() const { return assetType == FOLDER_ASSET_NAME; }
    const std::string &DisplayName() const { return displayName.empty() ? assetType : displayName; }
    const std::string &DefaultAssetName() const { return defaultAssetName.empty() ? DisplayName() : defaultAssetName; }
    const std::string &DefaultAssetNameRaw() const { return defaultAssetName; }
    // The class that assetType names; null if there is no such class.
    const Type *AssetType() const;
    DataAsset *DefaultTemplate() const { return assetTemplates.empty() ? nullptr : assetTemplates.front().Get(); }
    bool IsCapable(AssetEditCapability flags) const { return Combined(editCapability) & flags; }
    bool IsAvailableTo(UserRole roles) const { return Combined(availableTo) & roles; }
    // Returns the link that the release notes of the type or of its inspector contain. If there are no notes, notifies
    // the user and returns nullopt.
    std::optional<std::string> GetReleaseNotesURL() const;

    static void Describe(TypeDescription<AssetTypeInfo> type);
};

struct DeviceSizeInfo {
    std::string deviceName;
    // In pixels, while the device is held in landscape.
    Vector2Int screenResolution;
    // In pixels.
    Rect safeAreaLandscape;
    Rect safeAreaPortrait;
    Ref<Sprite> frameImage;
    Vector2 frameDim{295, 243};

    static void Describe(TypeDescription<DeviceSizeInfo> type);
};

// The workbench's main settings: the game's hooks, the types of assets, its folders and its looks.
class PexlarConfigMain final : public PexlarAbstractConfig {
public:
    static constexpr std::string_view NAMESPACE_TUNING = "Tuning";
    static constexpr int32_t PEXLAR_EDITOR_VERSION = 10;

    // The main configuration of the workbench, or null while there is none.
    static PexlarConfigMain *InUse();

    using UserRole = LevelEditor::UserRole;
    using AssetEditCapability = LevelEditor::AssetEditCapability;
    using RootDirectoryInfo = LevelEditor::RootDirectoryInfo;
    using AssetTypeInfo = LevelEditor::AssetTypeInfo;
    using DeviceSizeInfo = LevelEditor::DeviceSizeInfo;

    // The game's hooks. An empty one is skipped without a message.
    struct RPCs {
        // Called with (template of the root context, launch coordinator).
        PexlarFuncRPC fixupRootProjectContextTemplate;
        // These three hooks are called with (PexlarConfigInjector). projectInitializerRPC returns a routine.
        PexlarFuncRPC projectSpecificReset;
        PexlarFuncRPC projectPreInitializerRPC;
        PexlarFuncRPC projectInitializerRPC;
        // Called with (asset).
        PexlarFuncRPC setAssetSearchLabelRPC;
        // Called with (asset). If it returns a text, that is shown.
        PexlarFuncRPC assetPreSaveRPC;
        // Called with (asset, std::shared_ptr<PexlarError> to fill, null).
        PexlarFuncRPC validateAssetsRPC;
        PexlarFuncRPC getGameVersionRPC;

        static void Describe(TypeDescription<RPCs> type);
    };

    struct GameNamespaces {
        struct NamespaceInfo {
            std::string key;
            // The full name of a class, or the beginning of several names.
            std::string typeNamespace;
            std::string assemblyName;
            // Whether designers may choose hooks from the classes that typeNamespace names.
            bool allowRPC = false;

            std::string FullNamespace() const;
            const Type *GetType(std::string_view classTypeName) const;

            static void Describe(TypeDescription<NamespaceInfo> type);
        };

        std::vector<NamespaceInfo> namespaceList;

        const NamespaceInfo *FindNamespace(std::string_view key) const;

        static void Describe(TypeDescription<GameNamespaces> type);
    };

    struct UISettings {
        struct UserRoleUI {
            UserRole role = UserRole::None;
            Color iconColor;

            static void Describe(TypeDescription<UserRoleUI> type);
        };
        using CustomGenericDataEditorInfo = LevelEditor::CustomGenericDataEditorInfo;

        // The scale of the workbench if the user's canvasScale is -100, and if it is 100.
        Vector2 canvasScaleRange{0.75f, 1.2f};
        std::string layoutFolderPath;
        Ref<PexlarHotKeyMappingDefinition> baseKeyMapSettings;
        Ref<Sprite> stagingFolderIcon;
        Ref<Sprite> tileIcon;
        Ref<Sprite> warningIcon;
        Ref<Sprite> skullIcon;
        Ref<Sprite> defaultIcon;
        Ref<SaveUndoHelper> saveUndoTemplate;
        Ref<SceneObject> mainDialogTemplate;
        Ref<SceneObject> renameDialogTemplate;
        Ref<SceneObject> comboInputDialogTemplate;
        Ref<SceneObject> userSettingsDialogTemplate;
        Ref<SceneObject> infoListDialogTemplate;
        Ref<SceneObject> assetInspectorDialogTemplate;
        Ref<SceneObject> templateContainerDialogTemplate;
        Ref<SceneObject> folderDialogTemplate;
        Ref<SceneObject> fileDialogTemplate;
        Ref<SceneObject> notificationsTemplate;
        Ref<Norvex::TextAsset> perProjectGeneralReleaseNotes;
        std::vector<UserRoleUI> userRoleSetting;
        Color objectSnapshotCameraBackgroundColor;
        std::vector<CustomGenericDataEditorInfo> customGenericDataEditors;
        std::vector<std::string> defaultAllowedAssetPunctuation;
        std::vector<std::string> availableTtsVoices;

        const UserRoleUI *GetUserRoleSetting(UserRole role) const;

        static void Describe(TypeDescription<UISettings> type);
    };

    struct DeviceSimulatorSettings {
        static constexpr float MIN_ASPECT_RATIO = 1.333f;
        static constexpr float MAX_ASPECT_RATIO = 2.167f;

        std::string initialDevice;
        std::vector<DeviceSizeInfo> supportedDevices;
        float initialScale = 0.3f;
        Vector2 scaleRange{0.2f, 0.8f};
        bool defaultPortrait = true;
        bool lockRotation = false;
        Ref<Sprite> defaultFrameImage;

        // Finds the device with this name; an empty name stands for the initial device.
        const DeviceSizeInfo *FindDeviceSizeInfo(std::string_view simulatorType) const;
        const DeviceSizeInfo *DefaultDeviceInfo() const { return FindDeviceSizeInfo(initialDevice); }

        static void Describe(TypeDescription<DeviceSimulatorSettings> type);
    };

    struct TavroEnvironmentInfo {
        enum class EnvironmentType : int32_t { Staging, Production };

        EnvironmentType environmentType = EnvironmentType::Staging;
        std::string baseTavroResourceURL;
        std::string baseDeviceGroupURL;
        TavroTimings timings;

        static void Describe(TypeDescription<TavroEnvironmentInfo> type);
    };

    // What the game's own configuration says about the administration service.
    struct TavroEndpointInfo {
        std::string gameId;
        std::string environmentURL;
        std::string tavroUserId;

        // Reads the values from a dictionary. Does nothing if `from` is anything else.
        void FromObject(const Value &from);
    };

    struct BundleBuildInfo {
        std::string bundleName;
        int32_t bundleBucketSize = 500;
        Norvex::AssetBundleBehavior bundleBuildMode = Norvex::AssetBundleBehavior::BuiltIn;

        static void Describe(TypeDescription<BundleBuildInfo> type);
    };

    std::string_view ConfigKey() const override { return "PexlarConfigMain"; }
    void Initialize() override;
    void KeepEntries() override { Keep(assetTypes); }

    // The search filter for all types of assets. GetAvailableAssetTypeStr only includes types that are available to the
    // user's roles.
    std::string AssetFilterStr() const;
    std::string GetAvailableAssetTypeStr() const;
    // Returns the first entry of assetTypes whose name occurs in the name of the asset's class or, failing that, of a
    // base class. The entry for any asset comes last in the list.
    const AssetTypeInfo *GetAssetTypeInfo(const DataAsset *asset) const;
    const AssetTypeInfo *GetAssetTypeInfo(std::string_view assetTypeStr) const;
    UserRole GetRoleFlags() const;
    std::vector<std::string> GetAvailableRootDirectories() const;
    // Returns the types with these capabilities that are available to the user. Types that can't be parts of other
    // assets come first.
    std::vector<const AssetTypeInfo *>
    GetInspectableAssets(AssetEditCapability flags = AssetEditCapability::Inspectable,
                         bool canBeSubAssetsOnly = false) const;
    // Null if no special characters are allowed.
    const std::vector<std::string> *GetAllowedPunctuation(const DataAsset *asset) const;
    const std::vector<std::string> *GetAllowedPunctuation(const AssetTypeInfo *assetTypeInfo) const;
    void UpdateCanvasScale(const UserSettingsDefinition &settings) const;
    const TavroEnvironmentInfo *GetTavroEnvironmentInfo(TavroEnvironmentInfo::EnvironmentType type) const;
    const BundleBuildInfo *GetBundleBuildInfo(std::string_view bundleName) const;
    // Names that designers can choose from, as the configuration in use lists them.
    static std::vector<std::string> AvailableNamespaces(bool rpcOnly, std::string_view prepend = {});
    static std::vector<std::string> AvailableDevices();

    RPCs rpcDefs;
    GameNamespaces namespaces;
    std::vector<RootDirectoryInfo> rootDirectories;
    std::vector<TavroEnvironmentInfo> tavroEnvironments;
    std::vector<BundleBuildInfo> bundleBuildInfos;
    std::vector<AssetTypeInfo> assetTypes;
    AssetTypeInfo folderTypeInfo;
    UISettings uiSettings;
    DeviceSimulatorSettings deviceSettings;
    // Assets of the game that editors need even while the game doesn't run.
    std::vector<Ref<DataAsset>> initializables;
    Ref<Norvex::TextAsset> defaultSearchSubRoots;

    static void Describe(TypeDescription<PexlarConfigMain> type);
};

}
