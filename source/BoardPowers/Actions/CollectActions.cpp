/*
 * Charges a power from pieces that are broken or collected on the board, and flies a firework view
 * from the piece to the power. Start subscribes handlers to live commands or to the board's break
 * event, and Stop undoes the same choice. A handler either charges and updates the views at once
 * through Collect, or charges silently through CollectDelayProgress and leaves the visible
 * progress to UpdateProgress, when the firework lands. The action goes on until the charge is
 * full. Landed fireworks wait in idleFireworks for the next flight, until Dispose discards them.
 */
#include "BoardPowers/Actions/CollectActions.h"

#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/ViewsModule.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/MatchConfig.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Motion/TweenViews.h"
#include "Foundation/Describe.h"
#include "MatchGame/Presentation/Views/BlockView.h"

namespace BoardPowers {

using MatchGame::BlockModel;
using MatchGame::BreakContext;
using MatchGame::Queue;
using Norvex::Services;
using Norvex::TweenView;
using Norvex::View;

// --- The base of charging actions ---

bool ChargeAction::IsLive() const {
    // Also false without a board, so callers may use the board unchecked once this has returned
    // true.
    return BoardCommunicator() && BoardCommunicator()->PowerCommunicationMode() == PowerCommunicationMode::LIVE;
}

bool ChargeAction::IsEndOfGame() const {
    const auto *state = GetManagerModule<GameStateModule>();
    // Without the state module the game counts as still running, and charging goes on.
    return state && state->IsEndOfGame();
}

// Charges and completes in one step, for handlers without a firework. The call that fills the
// charge completes the action; one that finds it already full changes nothing and returns false. A
// missing module completes too, since nothing could ever fill it.
bool ChargeAction::Collect(int32_t amount, bool updateViews) {
    auto *charging = GetPowerModule<ChargingModule>();
    if (charging && charging->IsFull())
        return false;
    if (charging)
        charging->Collect(amount, updateViews);
    if (!charging || charging->IsFull())
        Complete();
    // The pointer serves as the result: true if there was a module to take the amount.
    return charging;
}

// Charges without touching the views. Even if this amount fills the charge, the action doesn't
// complete here: UpdateProgress does that on landing, so that the last firework can finish its
// flight. Returns true only if the amount was handed to the module.
bool ChargeAction::CollectDelayProgress(int32_t amount) {
    auto *charging = GetPowerModule<ChargingModule>();
    if (!charging)
        Complete();
    if (!charging || charging->IsFull())
        return false;
    charging->Collect(amount, false);
    return true;
}

// Shows the progress stored when the piece was collected, not the current one, so that the display
// rises with each landing.
void ChargeAction::UpdateProgress(float progress) {
    auto *charging = GetPowerModule<ChargingModule>();
    if (charging)
        charging->SendViewProgress(progress);
    // Both tests are needed. If two pieces bring the charge to 0.9 and then to 1, the module is
    // already full when the first firework lands, but its 0.9 keeps the action running for the
    // second. If the charge was reset during the flight, a landing with 1 finds the module not
    // full and doesn't complete either.
    if (!charging || (progress >= 1 && charging->IsFull()))
        Complete();
}

// --- Firework flights ---

static std::string NameOf(const View *view) { return view ? view->Host()->Name() : "null"; }

// Reuses an idle firework before creating one. The idle list doesn't record view ids, so all
// flights of one action have to use the same id.
TweenView *ChargeAction::TakeFirework(const ViewsModule &views, const Ref<PowerViewId> &id) {
    while (!idleFireworks.empty()) {
        const Ref<TweenView> firework = idleFireworks.back();
        idleFireworks.pop_back();
        // The view may have been destroyed while idle; such entries are dropped and the search
        // goes on.
        if (firework)
            return firework.Get();
    }
    View *created = id ? views.CreateViewInstance(*id, false) : nullptr;
    auto *firework = dynamic_cast<TweenView *>(created);
    // A created view that isn't a TweenView can't fly, and would stay around unused if it weren't
    // discarded.
    if (created && !firework)
        created->Discard();
    return firework;
}

// Can return a firework without a destination. The caller then still owns the firework and must
// hand it to Rest.
ChargeAction::FlightViews ChargeAction::TakeViews(const Firework &flight) {
    const auto *views = GetPowerModule<ViewsModule>();
    if (!views)
        return {};
    return {flight.destination ? views->GetActiveView(*flight.destination) : nullptr,
            TakeFirework(*views, flight.view)};
}

void ChargeAction::Fly(const Firework &flight, const Vector3 &origin, bool disableDoobers, float progress,
                       Norvex::CallSite caller) {
    const FlightViews views = TakeViews(flight);
    if (views.destination && views.firework)
        return FlyWith(views, flight, origin, disableDoobers, progress);
    // Logged with the caller's call site, since the cause lies in the views that the caller asked
    // for.
    Services::GetLogger<ChargeAction>().Error({Format("Null reference in one of: destinationView={0} fireworkView={1}",
                                                      NameOf(views.destination), NameOf(views.firework)),
                                               caller});
    // Without a flight there is no landing, so its two steps are done here: the firework goes back
    // to the idle list, and the progress is shown. Otherwise the charge would stay invisible and a
    // full one would never complete.
    Rest(views.firework);
    UpdateProgress(progress);
}

void ChargeAction::Fly(const Firework &flight, const MatchGame::BlockView *blockView, float progress,
                       Norvex::CallSite caller) {
    // Takes the views before testing blockView, so the failure path below has to rest the firework
    // for a missing block view too.
    const FlightViews views = TakeViews(flight);
    if (blockView && views.destination && views.firework)
        return FlyWith(views, flight, blockView->GetTransform()->Position(), false, progress);
    Services::GetLogger<ChargeAction>().Error(
        {Format("Null reference in one of: blockView={0} destinationView={1} fireworkView={2}", NameOf(blockView),
                NameOf(views.destination), NameOf(views.firework)),
         caller});
    Rest(views.firework);
    UpdateProgress(progress);
}

void ChargeAction::FlyWith(const FlightViews &views, const Firework &flight, const Vector3 &origin, bool disableDoobers,
                           float progress) {
    const auto &[destination, firework] = views;
    const Transform &target = *destination->GetTransform();
    TweenView::Flight way{.origin = origin,
                          .destination = target.Position(),
                          .duration = flight.duration,
                          .disableDoobers = disableDoobers};
    // A firework that moves in local space becomes a child of the destination, so its target is
    // zero and the origin must be converted. With an unrotated, unscaled destination at (10, 0,
    // 0), an origin of (4, 0, 0) becomes (-6, 0, 0).
    if (firework->LocalSpace()) {
        firework->GetTransform()->SetParent(destination->GetTransform());
        way.origin = target.InverseTransformPoint(origin);
        way.destination = Vector3::Zero;
    }
    // Only a FireworkView hides itself when it arrives; other views must be hidden.
    if (!dynamic_cast<Norvex::FireworkView *>(firework))
        firework->OnShown().Set(Action(firework, [arrived = firework] { arrived->Hide(); }));
    // Being hidden counts as the landing, for both kinds of view. The progress is captured by
    // value, so each flight reports its own collection, and the Ref lets Land cope with a view
    // that is gone by then.
    firework->OnHidden().Set(
        Action(this, [this, landed = Ref<TweenView>(firework), progress] { Land(landed, progress); }));
    // Comes last, so that the handlers are in place however short the flight is.
    firework->Show(way);
}

void ChargeAction::Land(const Ref<TweenView> &firework, float progress) {
    // The firework is put away first, because UpdateProgress may complete the action and set off
    // whatever follows it.
    Rest(firework.Get());
    UpdateProgress(progress);
}

void ChargeAction::Rest(TweenView *firework) {
    if (!firework)
        return;
    // A firework that was in flight during Dispose arrives here later. The idle list has already
    // been cleared by then, so keeping the view would leave it without anyone to discard it.
    if (isDisposed)
        return firework->Discard();
    firework->Host()->SetActive(false);
    idleFireworks.emplace_back(firework);
}

void ChargeAction::Activate(IActionablePower &power, const CompletionCallback &onComplete) {
    // An action can be activated again after Dispose. The flag is cleared before the base call, so
    // that fireworks used during activation go back to the idle list.
    isDisposed = false;
    PowerAction::Activate(power, onComplete);
}

void ChargeAction::Dispose() {
    PowerAction::Dispose();
    isDisposed = true;
    // The member is emptied before the first Discard, so the loop walks its own list. Fireworks
    // still in flight aren't in it; Rest discards them.
    for (const Ref<TweenView> &firework : std::exchange(idleFireworks, {})) {
        if (firework)
            firework->Discard();
    }
}

// --- Charging by breaks ---

void OnBlockBreakAction::Start() {
    IPowersBoardCommunicator *board = BoardCommunicator();
    // Live mode listens to the break command, other modes to the board's break event; subscribing
    // to just one keeps a break from being counted twice.
    if (IsLive())
        board->SubscribeToCommand<MatchGame::BreakBlock>(Delegate(this, &OnBlockBreakAction::OnBlockBreakCommand));
    else if (board)
        board->AddOnPostBlockBreak(Delegate(this, &OnBlockBreakAction::OnBreakBlock));
    // Comes on top of either subscription, and only if the board's helper object has the puzzle
    // interface; the cast gives null for other helpers.
    if (auto *engine = board ? dynamic_cast<PuzzleGame::IPuzzleGameHelperObject *>(board->GetHelperObject()) : nullptr)
        engine->AddOnBlockBreak(Delegate(this, &OnBlockBreakAction::OnPuzzleGameBlockBreak));
}

// Must mirror Start. The mode is asked again here, so it has to be the same as at the start, or
// the subscription made there would remain.
void OnBlockBreakAction::Stop() {
    IPowersBoardCommunicator *board = BoardCommunicator();
    if (IsLive())
        board->UnsubscribeFromCommand<MatchGame::BreakBlock>(Delegate(this, &OnBlockBreakAction::OnBlockBreakCommand));
    else if (board)
        board->RemoveOnPostBlockBreak(Delegate(this, &OnBlockBreakAction::OnBreakBlock));
    if (auto *engine = board ? dynamic_cast<PuzzleGame::IPuzzleGameHelperObject *>(board->GetHelperObject()) : nullptr)
        engine->RemoveOnBlockBreak(Delegate(this, &OnBlockBreakAction::OnPuzzleGameBlockBreak));
}

void OnBlockBreakAction::OnBlockBreakCommand(MatchGame::BreakBlock &command) {
    // Counts goals from whatever piece broke, without asking the module's Detect.
    Collect(command.breakContext.numGoalsToCollect, true);
}
void OnBlockBreakAction::OnBreakBlock(BreakContext &context, uint32_t, Queue &) {
    Collect(context.numGoalsToCollect, true);
}

// Charges if the module accepts the piece, and returns the progress right after it, for the
// firework to carry. Returns nothing if the piece isn't accepted, the charge is full or there is
// no module.
std::optional<float> GoalCollectAction::TryCollect(std::string_view name, int32_t variantIndex, int32_t amount) {
    const auto *charging = GetPowerModule<ChargingModule>();
    // A missing module isn't turned away here, so that CollectDelayProgress gets to complete the
    // action.
    if (charging && !charging->Detect(name, variantIndex))
        return std::nullopt;
    // Progress is read after the charge, and only if CollectDelayProgress returned true, which
    // implies that the module exists.
    return CollectDelayProgress(amount) ? std::optional(charging->Progress()) : std::nullopt;
}

void GoalCollectAction::PlayDooberVisualFlow(const Vector3Int &cubeKey, bool disableDoobers, float progress) {
    Fly({definition.fireworkViewIndex, definition.fireworkDestinationViewIndex, definition.fireworkDuration},
        BoardCommunicator()->GetWorldPositionFromBoardView(cubeKey), disableDoobers, progress);
}

void GoalCollectAction::OnBlockBreakCommand(MatchGame::BreakBlock &command) {
    // Absorbed goals count too: 0 to collect and 2 absorbed charge 2. A break that brings neither
    // is skipped, so no firework flies for nothing.
    const int32_t amount = command.breakContext.numGoalsToCollect + command.breakContext.numGoalsAbsorbed;
    if (IsEndOfGame() || amount < 1)
        return;
    const BlockModel &block = *command.block;
    if (const auto progress = TryCollect(block.name.Text(), block.VariantIndex(), amount))
        PlayDooberVisualFlow(block.cubeKey, IsDooberSet(&Norvex::DooberConfig::disableDoobersForPet), *progress);
}

void GoalCollectAction::OnPuzzleGameBlockBreak(const PuzzleGame::Block &block) {
    if (IsEndOfGame())
        return;
    // Without a variantTrait, every block counts as variant 0. Each broken block charges 1, as no
    // goal count comes with it.
    const int32_t variantIndex = definition.variantTrait ? block.GetTraitValue(definition.variantTrait) : 0;
    if (const auto progress = TryCollect(block.Definition()->Name(), variantIndex, 1))
        PlayDooberVisualFlow(block.Cell(), IsDooberSet(&Norvex::DooberConfig::disableDoobersForPet), *progress);
}

void GoalCollectAction::OnBreakBlock(BreakContext &context, uint32_t, Queue &) {
    if (IsEndOfGame() || !context.target)
        return;
    const auto progress = TryCollect(context.target->name.Text(), context.target->VariantIndex(),
                                     context.numGoalsToCollect + context.numGoalsAbsorbed);
    if (!progress)
        return;
    // Without a ViewsModule there is nothing to fly, and Fly would log an error for each break, so
    // the progress is applied directly.
    if (GetPowerModule<ViewsModule>())
        PlayDooberVisualFlow(context.target->cubeKey, false, *progress);
    else
        UpdateProgress(*progress);
}

// --- Charging by collected pieces ---

void OnBlockConsumeAction::Start() {
    IPowersBoardCommunicator *board = BoardCommunicator();
    // Outside live mode, the break event stands in for the command that reports a collected piece.
    if (IsLive())
        board->SubscribeToCommand<MatchGame::ConsumeBlockGoal>(
            Delegate(this, &OnBlockConsumeAction::OnConsumeBlockCommand));
    else if (board)
        board->AddOnPostBlockBreak(Delegate(this, &OnBlockConsumeAction::OnBlockBreak));
}

void OnBlockConsumeAction::Stop() {
    IPowersBoardCommunicator *board = BoardCommunicator();
    if (IsLive())
        board->UnsubscribeFromCommand<MatchGame::ConsumeBlockGoal>(
            Delegate(this, &OnBlockConsumeAction::OnConsumeBlockCommand));
    else if (board)
        board->RemoveOnPostBlockBreak(Delegate(this, &OnBlockConsumeAction::OnBlockBreak));
}

// One command is one piece, so the charge rises by 1 each time.
void OnBlockConsumeAction::OnConsumeBlockCommand(MatchGame::ConsumeBlockGoal &) { Collect(1, true); }
void OnBlockConsumeAction::OnBlockBreak(BreakContext &, uint32_t, Queue &) { Collect(1, true); }

// Tells whether the board holds a block of one of the consumerBlocks kinds with this variant. A
// piece of variant 2 needs a consumer of variant 2; one of variant 1 doesn't do. Without a board
// model the answer is no.
bool GoalConsumeAction::HasConsumer(int32_t variantIndex) const {
    const MatchGame::BoardModel *board = BoardCommunicator()->BoardModel();
    return board && std::ranges::any_of(definition.consumerBlocks, [&](const auto &kind) {
               const MatchGame::Blocks blocks = board->GetBlocksWithName(MatchGame::NameId(kind->Name()));
               return std::ranges::any_of(
                   blocks, [&](const BlockModel *block) { return block->VariantIndex() == variantIndex; });
           });
}

void GoalConsumeAction::TryConsume(const BlockModel &block) {
    const auto *charging = GetPowerModule<ChargingModule>();
    // The order matters: Detect must refuse a piece before CollectDelayProgress charges it. A
    // missing module passes the first test and makes the second complete the action and return
    // false, so charging isn't null below.
    if ((charging && !charging->Detect(block.name.Text(), block.VariantIndex())) || !CollectDelayProgress(1))
        return;
    const float progress = charging->Progress();
    if (!GetPowerModule<ViewsModule>())
        return UpdateProgress(progress);
    HandleFireworks(block.key, progress);
}

void GoalConsumeAction::HandleFireworks(int32_t blockKey, float progress) {
    // Starts from the block's own view. If the view no longer exists, Fly logs that and shows the
    // progress at once.
    Fly({definition.fireworkViewIndex, definition.fireworkDestinationViewIndex, definition.fireworkDuration},
        BoardCommunicator()->GetBlockView(blockKey), progress);
}

void GoalConsumeAction::OnConsumeBlockCommand(MatchGame::ConsumeBlockGoal &command) {
    // The command itself says that the piece was consumed, so neither blocksToDetect nor
    // HasConsumer is asked.
    if (!IsEndOfGame() && command.consumedBlockModel)
        TryConsume(*command.consumedBlockModel);
}

void GoalConsumeAction::OnBlockBreak(BreakContext &context, uint32_t, Queue &) {
    const BlockModel *block = context.target;
    // The break event doesn't tell whether the piece was collected. It counts as such if its name
    // is in blocksToDetect and a consumer of its variant is on the board. The name is tested
    // first, which spares most breaks the search of the board.
    if (!IsEndOfGame() && block && MatchGame::ContainsName(definition.blocksToDetect, block->name) &&
        HasConsumer(block->VariantIndex()))
        TryConsume(*block);
}

// --- Definitions ---

DESCRIBED_TYPE(PlainPowerActionDefinition<OnBlockBreakAction>, "BoardPowers.OnBlockBreakActionDefinition")
DESCRIBED_TYPE(PlainPowerActionDefinition<OnBlockConsumeAction>, "BoardPowers.OnBlockConsumeActionDefinition")

std::unique_ptr<IPowerAction> GoalCollectActionDefinition::CreatePowerAction() const {
    return std::make_unique<GoalCollectAction>(*this);
}
void GoalCollectActionDefinition::Describe(TypeDescription<GoalCollectActionDefinition> type) {
    using Self = GoalCollectActionDefinition;
    type.Base<PowerActionDefinition>()
        .Fields<&Self::fireworkViewIndex, &Self::fireworkDestinationViewIndex, &Self::fireworkDuration,
                &Self::variantTrait>();
}
DESCRIBED_TYPE(GoalCollectActionDefinition, "BoardPowers.GoalCollectActionDefinition")

std::unique_ptr<IPowerAction> GoalConsumeActionDefinition::CreatePowerAction() const {
    return std::make_unique<GoalConsumeAction>(*this);
}
void GoalConsumeActionDefinition::Describe(TypeDescription<GoalConsumeActionDefinition> type) {
    using Self = GoalConsumeActionDefinition;
    // The last two fields matter only for the break event; live commands don't use them.
    type.Base<PowerActionDefinition>()
        .Fields<&Self::fireworkViewIndex, &Self::fireworkDestinationViewIndex, &Self::fireworkDuration,
                &Self::blocksToDetect, &Self::consumerBlocks>();
}
DESCRIBED_TYPE(GoalConsumeActionDefinition, "BoardPowers.GoalConsumeActionDefinition")

}
