/*
 * Builds the id under which a model's tutorial is recorded, and reads or changes the player's
 * record by it. The base class asks its subclass for the id, which is the model's name joined with
 * its configured version, and passes it to the user's tutorials. Nothing is cached, so each call
 * works the id out from the model that is set at that time. Failures travel as empty texts and are
 * logged on the way.
 */
#include "Game/Tutorials/ModelTutorialComponents.h"

#include "Game/Player/User.h"

#include "Engine/LiveEvents/Pvp/PVPRecords.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

namespace {

Norvex::ITutorials &TutorialRecord() { return Norvex::ServiceRef<User>()->Tutorials(); }

// Logs the reason, and returns an empty text.
std::string NoText(const BaseTutorialComponent &component, const std::string &why,
                   Norvex::CallSite site = std::source_location::current()) {
    // As a default argument, the site is taken where NoText is called, so the log points to the
    // failed check and not to this helper.
    Norvex::Services::GetLogger(Type::OfObject(component)).Error({why, site});
    return {};
}

// "Race" with version "2" gives "Race_2". Without a version the name stands alone, with no
// underscore.
std::string WithVersion(const std::string &name, const std::string &version) {
    return version.empty() ? name : name + "_" + version;
}

}

// --- Completion ---

std::string BaseTutorialComponent::RequireId(std::string_view operation) const {
    // GetTutorialId may already have logged why there is no id. The second entry adds which
    // operation was given up.
    const std::string id = GetTutorialId();
    return id.empty() ? NoText(*this, Format("{0}. Empty or null tutorial ID.", operation)) : id;
}

bool BaseTutorialComponent::HasCompletedTutorial() const {
    const std::string id = RequireId("HasCompletedTutorial");
    // MarkCompleted stores nothing for an empty id, so an answer of false could never turn true.
    return id.empty() || TutorialRecord().HasCompleted(id);
}

void BaseTutorialComponent::MarkCompleted() const {
    if (const std::string id = RequireId("MarkCompleted"); !id.empty())
        TutorialRecord().MarkCompleted(id);
}

void BaseTutorialComponent::ResetCompletion() const {
    if (const std::string id = RequireId("ResetCompletion"); !id.empty())
        TutorialRecord().ResetCompletion(id);
}

// --- Achievements ---

std::string TutorialAchievementComponent::GetTutorialId() const {
    // An unsuitable model logs in GetBaseAchievementName and again here, while a suitable one with
    // an empty name logs only here.
    const std::string name = GetBaseAchievementName();
    if (name.empty())
        return NoText(*this, "Base achievement name is empty or null. Achievement ID: " + ModelId());
    return WithVersion(name, GetVersion());
}

std::string TutorialAchievementComponent::GetBaseAchievementName() const {
    // The cast of a null model gives null too, so a component without a model ends in the error
    // below, with an empty id in its text.
    if (const auto configured = dynamic_cast<const IConfiguredAchievementModel *>(model))
        return configured->StateDataName();
    return NoText(*this, "IAchievementModel is not an AbstractAchievementModel. Achievement ID: " + ModelId());
}

std::string TutorialAchievementComponent::GetVersion() const {
    // Unlike a missing name, a missing version doesn't spoil the id: WithVersion then returns the
    // bare name.
    if (const auto data = dynamic_cast<const Norvex::IHasConfigData *>(model))
        return data->ConfigData<std::string>(VERSION_KEY, {});
    return NoText(*this, "IAchievementModel model does not implements IHasConfig interface. EventID: " + ModelId());
}

// --- Live events ---

std::string TutorialEventComponent::GetTutorialId() const {
    const std::string name = GetBaseEventName();
    if (name.empty())
        return NoText(*this, "Base event name is empty or null. EventID: " + ModelId());
    return WithVersion(name, GetVersion());
}

std::string TutorialEventComponent::GetBaseEventName() const {
    // The first kind that fits gives the name, so the order of these checks matters for a model
    // that is of several kinds.
    if (const auto quest = dynamic_cast<const Norvex::IQuestModel *>(model))
        return quest->ConfigData<std::string>("className", {});
    // A competition without an event gives an empty name and logs nothing here. GetTutorialId
    // reports it.
    if (const auto competition = dynamic_cast<const Norvex::IPVPModel *>(model))
        return competition->PvpEvent() ? competition->PvpEvent()->ClassName() : "";
    if (const auto personal = dynamic_cast<const Norvex::ILegacyGemModel *>(model))
        return personal->UserEventClassName();
    return NoText(*this, "IEvent model is not BaseQuestModel, neither BasePVPMode, neither BaseGemModel. EventID: " +
                             ModelId());
}

std::string TutorialEventComponent::GetVersion() const {
    if (const auto data = dynamic_cast<const Norvex::IHasConfigData *>(model))
        return data->ConfigData<std::string>(VERSION_KEY, {});
    return NoText(*this, "IEvent model does not implements IHasConfig interface. EventID: " + ModelId());
}

void BaseTutorialComponent::Describe(TypeDescription<BaseTutorialComponent> type) { type.Base<DataAsset>(); }
// The model isn't described, as it is no part of the asset's data. It has to be set with SetModel
// before an id is asked for.
void TutorialAchievementComponent::Describe(TypeDescription<TutorialAchievementComponent> type) {
    type.Base<BaseTutorialComponent>();
}
void TutorialEventComponent::Describe(TypeDescription<TutorialEventComponent> type) {
    type.Base<BaseTutorialComponent>();
}
DESCRIBED_TYPE(BaseTutorialComponent, "Tarrowby.BaseTutorialComponent")
DESCRIBED_TYPE(TutorialAchievementComponent, "Tarrowby.TutorialAchievementComponent")
DESCRIBED_TYPE(TutorialEventComponent, "Tarrowby.TutorialEventComponent")

}
