/*
 * Answers queries on the workbench's main settings: which entry describes an asset, what the
 * user's roles allow, and which device, environment or bundle matches a key. Searches of the
 * configured lists run from the front, so the first match wins, and they return pointers into
 * those lists, or null. Such pointers dangle once the list is changed. Role checks start from
 * GetRoleFlags, which reads the user settings anew on each call. The static functions reach the
 * configuration through InUse and cope with there being none.
 */
#include "LevelEditor/Configuration/PexlarConfigMain.h"

#include "Engine/Services/Bootable.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Numbers.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/ScreenArea.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"

#include <algorithm>

namespace LevelEditor {

static Norvex::TypedLogger &Log() { return Norvex::Services::GetLogger<PexlarConfigMain>(); }

// Looks up "Game.Level", say, or "Game.Level,GameCode" if an assembly is given. The comma and the
// assembly are left out together, so that the name never ends in a bare comma.
const Type *AssetTypeInfo::AssetType() const {
    return Type::Find(assemblyName.empty() ? typeNamespace + "." + assetType
                                           : typeNamespace + "." + assetType + "," + assemblyName);
}

std::string PexlarConfigMain::GameNamespaces::NamespaceInfo::FullNamespace() const {
    return assemblyName.empty() ? typeNamespace : typeNamespace + "," + assemblyName;
}
const Type *PexlarConfigMain::GameNamespaces::NamespaceInfo::GetType(std::string_view classTypeName) const {
    const std::string name = typeNamespace + "." + std::string(classTypeName);
    return Type::Find(assemblyName.empty() ? name : name + "," + assemblyName);
}

// Compares through a pointer to member, so one search serves text keys and enum keys alike. With
// duplicate keys, the later entries can't be reached.
template <typename T, typename Key>
static const T *FindBy(const std::vector<T> &list, Key T::*member, const auto &key) {
    const auto found = std::ranges::find(list, key, member);
    return found == list.end() ? nullptr : &*found;
}

const PexlarConfigMain::GameNamespaces::NamespaceInfo *
PexlarConfigMain::GameNamespaces::FindNamespace(std::string_view key) const {
    return FindBy(namespaceList, &NamespaceInfo::key, key);
}

const PexlarConfigMain::UISettings::UserRoleUI *PexlarConfigMain::UISettings::GetUserRoleSetting(UserRole role) const {
    // The & here yields a bool: true if the two share a bit. For Dev and QA together (1 | 4 = 5),
    // a list of Artist (2) and QA (4) gives the QA entry. None matches nothing.
    const auto found =
        std::ranges::find_if(userRoleSetting, [&](const UserRoleUI &entry) { return entry.role & role; });
    return found == userRoleSetting.end() ? nullptr : &*found;
}

const DeviceSizeInfo *
PexlarConfigMain::DeviceSimulatorSettings::FindDeviceSizeInfo(std::string_view simulatorType) const {
    return FindBy(supportedDevices, &DeviceSizeInfo::deviceName,
                  simulatorType.empty() ? std::string_view(initialDevice) : simulatorType);
}

void PexlarConfigMain::TavroEndpointInfo::FromObject(const Value &from) {
    if (!from.IsDictionary())
        return;
    const Dictionary entries = from.AsDictionary();
    // A missing key leaves the field as it was, whereas a key with a null value clears it. So a
    // dictionary that only holds gameId keeps the other two fields.
    const auto take = [&](std::string_view key, std::string &text) {
        if (const Value *const value = entries.Find(key))
            text = value->IsNull() ? "" : Convert<std::string>(*value);
    };
    take("gameId", gameId);
    take("environmentURL", environmentURL);
    take("tavroUserId", tavroUserId);
}

void PexlarConfigMain::Initialize() {
    // Runs in the order of the list. A null entry also fails the cast, so it is logged like an
    // unsupported one and the remaining entries still get their turn.
    for (const Ref<DataAsset> &asset : initializables) {
        if (auto *const initializable = dynamic_cast<Norvex::IInitializable *>(asset.Get()))
            initializable->Initialize();
        else
            Log().Error("PexlarConfigMain has a null or unsupported initializable.");
    }
    MergeTooltipDB();
}

static std::string FiltersOf(const std::vector<AssetTypeInfo> &types, const auto &isWanted) {
    std::string filters;
    for (const AssetTypeInfo &type : types) {
        // The separator goes before each filter but the first, which gives "t:Level t:Board"
        // without a space at either end.
        if (isWanted(type))
            filters += (filters.empty() ? "" : " ") + type.AssetFilterStr();
    }
    return filters;
}
std::string PexlarConfigMain::AssetFilterStr() const {
    return FiltersOf(assetTypes, [](const AssetTypeInfo &) { return true; });
}
std::string PexlarConfigMain::GetAvailableAssetTypeStr() const {
    // The roles are computed once, when the lambda is created, and not again for each type.
    return FiltersOf(assetTypes,
                     [roles = GetRoleFlags()](const AssetTypeInfo &type) { return type.IsAvailableTo(roles); });
}

const AssetTypeInfo *PexlarConfigMain::GetAssetTypeInfo(const DataAsset *asset) const {
    if (!asset)
        return nullptr;
    // An entry for a base class also stands for subclasses without an entry.
    for (const Type *type = &Type::OfObject(*asset); type; type = type->BaseType()) {
        // The class itself is tried before its bases, so a match on the class's own name beats one
        // on a base class, wherever the two entries stand in the list.
        if (const AssetTypeInfo *const found = GetAssetTypeInfo(type->FullName()))
            return found;
    }
    return nullptr;
}
const AssetTypeInfo *PexlarConfigMain::GetAssetTypeInfo(std::string_view assetTypeStr) const {
    if (assetTypeStr.empty())
        return nullptr;
    // This is a search for part of a name: an entry "Level" also matches "Game.LevelPack". An
    // entry for "LevelPack" must therefore stand before it. Entries without a name are skipped,
    // because an empty text occurs in every name and would match any asset.
    const auto found = std::ranges::find_if(assetTypes, [&](const AssetTypeInfo &type) {
        return !type.assetType.empty() && assetTypeStr.find(type.assetType) != std::string_view::npos;
    });
    return found == assetTypes.end() ? nullptr : &*found;
}

// Names that don't parse add no bits. "Dev" and "QA" give 1 | 4 = 5. Without any role the result
// is None, which shares no bit with anything, so that every IsAvailableTo check fails.
UserRole PexlarConfigMain::GetRoleFlags() const {
    UserRole roles = UserRole::None;
    for (const std::string &role : UserSettingsDefinition::Instance().userRoles)
        roles = roles | ParseEnum<UserRole>(role).value_or(UserRole::None);
    return roles;
}

std::vector<std::string> PexlarConfigMain::GetAvailableRootDirectories() const {
    const UserRole roles = GetRoleFlags();
    std::vector<std::string> names;
    for (const RootDirectoryInfo &root : rootDirectories) {
        // A folder with an empty availableTo list is not offered to anybody, since its combined
        // roles are None.
        if (root.active && root.IsAvailableTo(roles))
            names.push_back(root.directoryName);
    }
    return names;
}

std::vector<const AssetTypeInfo *> PexlarConfigMain::GetInspectableAssets(AssetEditCapability flags,
                                                                          bool canBeSubAssetsOnly) const {
    const UserRole roles = GetRoleFlags();
    std::vector<const AssetTypeInfo *> found;
    for (const AssetTypeInfo &type : assetTypes) {
        if (type.IsCapable(flags) && type.IsAvailableTo(roles) && (type.canBeSubAsset || !canBeSubAssetsOnly))
            found.push_back(&type);
    }
    // The folder entry is added without a check of capabilities or roles. The pointer refers to a
    // member of this object, not to an element of assetTypes.
    if (!canBeSubAssetsOnly)
        found.push_back(&folderTypeInfo);
    // False sorts before true. The sort must be stable to keep the configured order within both
    // groups.
    std::ranges::stable_sort(found, {}, &AssetTypeInfo::canBeSubAsset);
    return found;
}

const std::vector<std::string> *PexlarConfigMain::GetAllowedPunctuation(const DataAsset *asset) const {
    return GetAllowedPunctuation(GetAssetTypeInfo(asset));
}
// The type's own list comes first. An empty one means the defaults, unless the type has opted out
// of them, which gives null. An asset without an entry arrives here as null and gets the defaults
// too.
const std::vector<std::string> *PexlarConfigMain::GetAllowedPunctuation(const AssetTypeInfo *assetTypeInfo) const {
    if (assetTypeInfo && !assetTypeInfo->allowedPunctuations.empty())
        return &assetTypeInfo->allowedPunctuations;
    if (assetTypeInfo && !assetTypeInfo->useDefaultAllowedPunctuationIfNoneSpecified)
        return nullptr;
    return &uiSettings.defaultAllowedAssetPunctuation;
}

void PexlarConfigMain::UpdateCanvasScale(const UserSettingsDefinition &settings) const {
    const PexlarConfig *const config = PexlarConfig::Instance();
    if (!config || !config->canvasScaler)
        return;
    const Vector2 &range = uiSettings.canvasScaleRange;
    // Maps -100..100 onto the configured range and clamps values outside it. With the default
    // range of 0.75 to 1.2, a setting of 0 gives 0.75 + 0.45 * 0.5 = 0.975.
    const float scale = range.x + (range.y - range.x) * std::clamp((settings.canvasScale + 100) / 200.0f, 0.0f, 1.0f);
    const std::string &resolution = settings.screenResolution;
    const Vector2Int screen = ScreenArea::Window().Size();
    Vector2Int size = screen;
    const size_t cross = resolution.find('x');
    // "1280x720" is split at the x into 1280 and 720. A half that isn't a number falls back to the
    // window's own width or height.
    if (resolution != "Default" && cross != std::string::npos)
        size = {TryParse<int32_t>(resolution.substr(0, cross)).value_or(screen.x),
                TryParse<int32_t>(resolution.substr(cross + 1)).value_or(screen.y)};
    // Dividing makes a larger scale yield a smaller reference: a width of 1920 at scale 1.2
    // becomes 1600.
    const Vector2 reference(float(size.x) / scale, float(size.y) / scale);
    Log().Info("UpdateScale: customResolution({0}) ScreenResolution({1}, {2}) newScale({3}) scale({4}) "
               "newReferenceRes({5})",
               Format("{0}, {1}", size.x, size.y), screen.x, screen.y, settings.canvasScale, 1 / scale,
               Format("{0}, {1}", reference.x, reference.y));
    config->canvasScaler->SetReferenceResolution(reference);
}

const PexlarConfigMain::TavroEnvironmentInfo *
PexlarConfigMain::GetTavroEnvironmentInfo(TavroEnvironmentInfo::EnvironmentType type) const {
    return FindBy(tavroEnvironments, &TavroEnvironmentInfo::environmentType, type);
}
const PexlarConfigMain::BundleBuildInfo *PexlarConfigMain::GetBundleBuildInfo(std::string_view bundleName) const {
    return bundleName.empty() ? nullptr : FindBy(bundleBuildInfos, &BundleBuildInfo::bundleName, bundleName);
}

PexlarConfigMain *PexlarConfigMain::InUse() {
    return PexlarConfig::Instance() ? PexlarConfig::Instance()->MainConfig() : nullptr;
}
std::vector<std::string> PexlarConfigMain::AvailableNamespaces(bool rpcOnly, std::string_view prepend) {
    std::vector<std::string> keys;
    // The extra entry comes first, and is returned even while no configuration is in use.
    if (!prepend.empty())
        keys.emplace_back(prepend);
    if (const PexlarConfigMain *const main = InUse()) {
        for (const auto &entry : main->namespaces.namespaceList) {
            if (entry.allowRPC || !rpcOnly)
                keys.push_back(entry.key);
        }
    }
    return keys;
}
std::vector<std::string> PexlarConfigMain::AvailableDevices() {
    std::vector<std::string> names;
    if (const PexlarConfigMain *const main = InUse())
        std::ranges::transform(main->deviceSettings.supportedDevices, std::back_inserter(names),
                               &DeviceSizeInfo::deviceName);
    return names;
}

}
