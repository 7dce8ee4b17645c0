/*
 * Lists, type by type, the fields and enum values of the main configuration for the type
 * description system. Each Describe function hands over pointers to the members of its struct, and
 * the description of PexlarConfigMain at the end joins the parts, since its fields are made up of
 * the structs described before it. The lists are kept by hand: a renamed or removed member stops
 * the build here, but a new one that nobody adds is left out without any message. The macros at
 * the end tie the class and its enums to names given as text.
 */
#include "Engine/UI/Desktop/GenericAbstractDataEditor.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Fields/TextChoices.h"

namespace LevelEditor {

using Main = PexlarConfigMain;

void RootDirectoryInfo::Describe(TypeDescription<RootDirectoryInfo> type) {
    type.Fields<&RootDirectoryInfo::active, &RootDirectoryInfo::availableTo, &RootDirectoryInfo::directoryName,
                &RootDirectoryInfo::isWorkspace, &RootDirectoryInfo::folderIcon>();
}
// The entries for assets and the separate folderTypeInfo share this description, so a field added
// here applies to both.
void AssetTypeInfo::Describe(TypeDescription<AssetTypeInfo> type) {
    type.Fields<&AssetTypeInfo::assetType, &AssetTypeInfo::typeNamespace, &AssetTypeInfo::assemblyName,
                &AssetTypeInfo::availableTo, &AssetTypeInfo::displayName, &AssetTypeInfo::defaultAssetName,
                &AssetTypeInfo::editCapability, &AssetTypeInfo::assetTemplates, &AssetTypeInfo::releaseNotes,
                &AssetTypeInfo::maxToCreate, &AssetTypeInfo::icon, &AssetTypeInfo::canBeSubAsset,
                &AssetTypeInfo::inspector, &AssetTypeInfo::addDeletePostProcessor,
                &AssetTypeInfo::preDeletePostProcessor, &AssetTypeInfo::allowedPunctuations,
                &AssetTypeInfo::useDefaultAllowedPunctuationIfNoneSpecified>();
}
void DeviceSizeInfo::Describe(TypeDescription<DeviceSizeInfo> type) {
    type.Fields<&DeviceSizeInfo::deviceName, &DeviceSizeInfo::screenResolution, &DeviceSizeInfo::safeAreaLandscape,
                &DeviceSizeInfo::safeAreaPortrait, &DeviceSizeInfo::frameImage, &DeviceSizeInfo::frameDim>();
}

// Only the hooks are listed. The arguments that each is called with appear nowhere in the
// description, so a change to them has to be made in the header's comments as well.
void Main::RPCs::Describe(TypeDescription<RPCs> type) {
    type.Fields<&RPCs::fixupRootProjectContextTemplate, &RPCs::projectSpecificReset, &RPCs::projectPreInitializerRPC,
                &RPCs::projectInitializerRPC, &RPCs::setAssetSearchLabelRPC, &RPCs::assetPreSaveRPC,
                &RPCs::validateAssetsRPC, &RPCs::getGameVersionRPC>();
}
void Main::GameNamespaces::NamespaceInfo::Describe(TypeDescription<NamespaceInfo> type) {
    type.Fields<&NamespaceInfo::key, &NamespaceInfo::typeNamespace, &NamespaceInfo::assemblyName,
                &NamespaceInfo::allowRPC>();
}
void Main::GameNamespaces::Describe(TypeDescription<GameNamespaces> type) {
    type.Fields<&GameNamespaces::namespaceList>();
}
void Main::UISettings::UserRoleUI::Describe(TypeDescription<UserRoleUI> type) {
    type.Fields<&UserRoleUI::role, &UserRoleUI::iconColor>();
}
// This struct isn't nested in PexlarConfigMain: UISettings only has an alias for it. It is
// described here because the customGenericDataEditors list below consists of such entries.
void CustomGenericDataEditorInfo::Describe(TypeDescription<CustomGenericDataEditorInfo> type) {
    type.Fields<&CustomGenericDataEditorInfo::valueTypeName, &CustomGenericDataEditorInfo::editorTemplate,
                &CustomGenericDataEditorInfo::preferredHeight>();
}
// Takes in the plain values, the references to sprites and dialog templates, and two lists of
// structs, userRoleSetting and customGenericDataEditors, whose own descriptions stand above.
void Main::UISettings::Describe(TypeDescription<UISettings> type) {
    type.Fields<&UISettings::canvasScaleRange, &UISettings::layoutFolderPath, &UISettings::baseKeyMapSettings,
                &UISettings::stagingFolderIcon, &UISettings::tileIcon, &UISettings::warningIcon, &UISettings::skullIcon,
                &UISettings::defaultIcon, &UISettings::saveUndoTemplate, &UISettings::mainDialogTemplate,
                &UISettings::renameDialogTemplate, &UISettings::comboInputDialogTemplate,
                &UISettings::userSettingsDialogTemplate, &UISettings::infoListDialogTemplate,
                &UISettings::assetInspectorDialogTemplate, &UISettings::templateContainerDialogTemplate,
                &UISettings::folderDialogTemplate, &UISettings::fileDialogTemplate, &UISettings::notificationsTemplate,
                &UISettings::perProjectGeneralReleaseNotes, &UISettings::userRoleSetting,
                &UISettings::objectSnapshotCameraBackgroundColor, &UISettings::customGenericDataEditors,
                &UISettings::defaultAllowedAssetPunctuation, &UISettings::availableTtsVoices>();
}
void Main::DeviceSimulatorSettings::Describe(TypeDescription<DeviceSimulatorSettings> type) {
    // This field is described on its own so that it can carry choices. The function is passed
    // instead of a finished list, because AvailableDevices reads the configuration in use and
    // returns nothing while there is none. Its names come from supportedDevices, the same list in
    // which FindDeviceSizeInfo looks up initialDevice. The aspect ratio limits are static
    // constants and so are not among the fields.
    type.Field<&DeviceSimulatorSettings::initialDevice>("initialDevice", TextChoices{&Main::AvailableDevices})
        .Fields<&DeviceSimulatorSettings::supportedDevices, &DeviceSimulatorSettings::initialScale,
                &DeviceSimulatorSettings::scaleRange, &DeviceSimulatorSettings::defaultPortrait,
                &DeviceSimulatorSettings::lockRotation, &DeviceSimulatorSettings::defaultFrameImage>();
}
void Main::TavroEnvironmentInfo::Describe(TypeDescription<TavroEnvironmentInfo> type) {
    type.Fields<&TavroEnvironmentInfo::environmentType, &TavroEnvironmentInfo::baseTavroResourceURL,
                &TavroEnvironmentInfo::baseDeviceGroupURL, &TavroEnvironmentInfo::timings>();
}
void Main::BundleBuildInfo::Describe(TypeDescription<BundleBuildInfo> type) {
    type.Fields<&BundleBuildInfo::bundleName, &BundleBuildInfo::bundleBucketSize, &BundleBuildInfo::bundleBuildMode>();
}
// The base class is named as well as the fields, because the list below only covers what
// PexlarConfigMain itself declares. TavroEndpointInfo has no part in this: no field here holds
// one, and it is filled from a dictionary by FromObject.
void Main::Describe(TypeDescription<PexlarConfigMain> type) {
    type.Base<PexlarAbstractConfig>()
        .Fields<&Main::rpcDefs, &Main::namespaces, &Main::rootDirectories, &Main::tavroEnvironments,
                &Main::bundleBuildInfos, &Main::assetTypes, &Main::folderTypeInfo, &Main::uiSettings,
                &Main::deviceSettings, &Main::initializables, &Main::defaultSearchSubRoots>();
}
// The text is separate from the C++ name, so renaming the class or an enum doesn't change it.
// UserRole shows the difference: it is declared directly in the namespace, but its text places it
// inside PexlarConfigMain, where the class has an alias for it.
DESCRIBED_TYPE(PexlarConfigMain, "LevelEditor.PexlarConfigMain")

DESCRIBED_ENUM(UserRole, "LevelEditor.PexlarConfigMain.UserRole", {"None", UserRole::None}, {"Dev", UserRole::Dev},
               {"Artist", UserRole::Artist}, {"QA", UserRole::QA}, {"Producer", UserRole::Producer},
               {"PM", UserRole::PM}, {"LevelDesigner", UserRole::LevelDesigner},
               {"PowersDesigner", UserRole::PowersDesigner}, {"NarrativeDesigner", UserRole::NarrativeDesigner},
               {"SystemsDesigner", UserRole::SystemsDesigner})

using Capability = AssetEditCapability;
// The numbers are taken from the enum, so they need no upkeep here, but a new capability needs its
// own pair of text and value. The alias shortens the pairs and doesn't affect the text.
DESCRIBED_ENUM(Capability, "LevelEditor.PexlarConfigMain.AssetEditCapability", {"None", Capability::None},
               {"Inspectable", Capability::Inspectable}, {"Create", Capability::Create}, {"Delete", Capability::Delete},
               {"Rename", Capability::Rename}, {"Duplicate", Capability::Duplicate}, {"Move", Capability::Move},
               {"Searchable", Capability::Searchable}, {"Embeddable_Board", Capability::Embeddable_Board},
               {"Embeddable_Level", Capability::Embeddable_Level})

using TavroEnvironmentType = Main::TavroEnvironmentInfo::EnvironmentType;
// The text leaves out TavroEnvironmentInfo, the struct in which the enum is nested, so it can't be
// derived from the C++ name.
DESCRIBED_ENUM(TavroEnvironmentType, "LevelEditor.PexlarConfigMain.EnvironmentType",
               {"Staging", TavroEnvironmentType::Staging}, {"Production", TavroEnvironmentType::Production})

}
