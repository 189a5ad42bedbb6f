/*
 * Shows one fighter on the battlefield: where it stands and looks, how it moves, what it holds and
 * which statuses it bears. Create builds it from a template, then Setup ties it to its Character,
 * whose turn, target and death events drive it from there. Both PlayAnimation methods share the
 * timer animationEnd, which raises OnAnimationEnd; SpawnItem and DespawnCurrentItem share
 * currentItemView, which a throw reads as well. LateUpdate compares the view with the character's
 * current stats every frame until the fighter is down.
 */
#include "battle/view/battle_character_view.h"

#include "app/animation_sound_event.h"
#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/item_to_spawn.h"
#include "battle/view/status_counter_ui.h"
#include "cosmetics/portrait.h"
#include "engine/body.h"
#include "engine/draw/camera.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/log.h"
#include "engine/motion/animator.h"
#include "engine/random.h"
#include "engine/text/texts.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(BattleCharacterView, Component, statusParticles, itemPivot, anim, model, skin, shadow, ownWeapon,
                rigidBody, activateCollider, statusCounter, impact, deathParticle, weight)

static constexpr float moveSeconds = 0.2f, turnSeconds = 0.25f;

// The share of white mixed into a tint: a channel of 0.5 becomes 0.5 + 0.5 * 0.35 = 0.675.
static constexpr float sunlight = 0.35f; // on items, whose colours are made for light cards

// A template of its own goes first, and the common one serves everybody else. The picture only
// fills renderers that have no sprite yet, so whatever a template has painted itself stays. A
// picture that looks left is flipped on a place that faces right and left alone on one that faces
// left; for "ally-" pictures it is the other way round.
BattleCharacterView* BattleCharacterView::Create(const std::string& name, Object& place) {
    auto own = "DeravViews/CharactersBattleViews/" + name;
    bool hasOwn = Object::HasTemplate(own);
    auto picture = PortraitOf(name);
    if (!picture && !hasOwn) Log::Error("there is no picture of " + name);
    auto* made = Object::Instantiate(hasOwn ? own : "Battle/FoeFighter", &place);
    made->name = name;
    // Foes and pets are drawn looking left, others who help looking right. Here each looks at the other side.
    bool drawnToTheRight = picture.Name().starts_with("ally-"), looksRight = place.GetTransform().Forward().x > 0;
    if (picture)
        for (auto* part : made->GetAllInChildren<SpriteRenderer>(true))
            if (!part->sprite) part->sprite = picture, part->flipped = looksRight != drawnToTheRight;
    // A hero who looks this way holds everything in his farther hand, which the camera sees before his eyes.
    if (made->Find("Figure/Body/Held") && place.GetTransform().Forward().z < 0)
        for (auto* hand : {"Figure/Body/Held", "Figure/Body/Hand"}) {
            auto& transform = made->Find(hand)->GetTransform();
            transform.SetLocalPosition(transform.LocalPosition() + vec3(0.1f, -0.175f, 0));
        }
    return made->Get<BattleCharacterView>();
}

void BattleCharacterView::Awake() {
    // Kept before any item swaps the controller: PlayAnimation falls back on it when an item has
    // no clips of its own.
    if (anim) ownController = anim->controller;
}

// The fighter must already stand in its place, for that is where it returns to after each turn.
// Without a turnPlace it stays there during its turns.
void BattleCharacterView::Setup(::Character& owner, Transform* turnPlace) {
    character = &owner;
    startingPositon = GetTransform().Position();
    turnPlaceTransform = turnPlace;
    // A random start, so that fighters side by side don't sway in step.
    if (anim) anim->SetFloat("CycleOffset", Chance::Range(0.f, 1.f));
    if (activateCollider) activateCollider->SetEnabled(true);
    owner.OnStartTurn.Add(this, &BattleCharacterView::OnCharacterStartTurn);
    owner.OnEndTurn.Add(this, &BattleCharacterView::OnCharacterEndTurn);
    owner.OnChangeTarget.Add(this, &BattleCharacterView::LookToTarget);
    owner.OnDie.Add(this, &BattleCharacterView::OnDied);
    // Raised last, so that listeners find the view fully connected.
    OnCharacterSettled.Raise(&owner);
}

void BattleCharacterView::OnPointerDown(PointerEvent&) {
    if (auto* battle = BattleManager::Instance(); battle && character) battle->OnCharacterTapped(*character);
}

// ---- places

void BattleCharacterView::OnCharacterStartTurn() {
    if (!turnPlaceTransform || !character->IsAlive()) return;
    MoveTo(startingPositon, turnPlaceTransform->Position());
    // The step has just begun, so this look is put off until it ends.
    LookToTarget(character->Target);
    if (anim && !character->IsPlayer) anim->SetTrigger("growl");
}

void BattleCharacterView::OnCharacterEndTurn() {
    if (!character->IsAlive()) return;
    ReturnToStartingPostion();
    LookToTarget(character->Target);
}

void BattleCharacterView::ReturnToStartingPostion() {
    // Without a turn place this goes from the starting place to the same place.
    MoveTo(turnPlaceTransform ? turnPlaceTransform->Position() : startingPositon, startingPositon);
}

void BattleCharacterView::MoveTo(vec3 from, vec3 to) {
    from.y = to.y = startingPositon.y; // who flies stays in the air
    // The former step is brought to its end first, so that two tweens never pull at the position.
    MovingToTurnPlace.Complete();
    MovingToTurnPlace = Tween::Move(this, to, moveSeconds).From(from).OnComplete(this, [this] {
        if (auto* waiting = lookAfterMove.Get()) LookToTarget(waiting);
        lookAfterMove = nullptr;
    });
}

void BattleCharacterView::LookToTarget(::Character* target) {
    if (!target || !target->View || target->View.Get() == this) return;
    if (MovingToTurnPlace.IsPlaying()) {
        // Only the latest target is kept; MoveTo turns to it on arrival.
        lookAfterMove = target;
        return;
    }
    LookAt(*target->View);
    // The others look back through LookAt, which turns nobody else; LookToTarget here would send
    // the call round in circles. Whoever has the turn keeps looking where he aims.
    for (auto* other : character->targets)
        if (other->View && !other->isCurrentTurn) other->View->LookAt(*this);
}

void BattleCharacterView::LookAt(const BattleCharacterView& other) {
    vec3 way = other.GetTransform().Position() - GetTransform().Position();
    // Straight above or below there is no direction, and atan2(0, 0) would turn it to face along
    // z.
    if (way.x == 0 && way.z == 0) return;
    LookToTargetTweener.Kill();
    // Turns about the upright axis only, whatever the difference in height: a way of (0, 0, 1)
    // gives 0 degrees, one of (1, 0, 0) gives 90.
    LookToTargetTweener =
        Tween::RotateWorld(this, glm::angleAxis(std::atan2(way.x, way.z), vec3(0, 1, 0)), turnSeconds);
}

// Measured once, from the highest top among the model's sprites, and then kept, even when it is 0.
// It is in the fighter's own units, so callers pass it through ToWorld or multiply it by the size.
float BattleCharacterView::Height() const {
    if (height) return *height;
    height = 0;
    if (!model) return 0;
    for (auto* layer : model->GetAllInChildren<SpriteRenderer>()) {
        auto* picture = layer->sprite.Get();
        // What it holds doesn't make it taller.
        if (!picture || layer->GetObject().IsBelow(*itemPivot)) continue;
        // Without a height of its own, a layer gets it from its width and the picture's
        // proportions: width 1 with a picture of 200 by 300 is 1.5 tall. If its foot and pivot are
        // at 0 and Inner ends at 0.9, the top is at 1.35.
        float tall = layer->size.y > 0 ? layer->size.y : layer->size.x * picture->size.y / picture->size.x;
        float foot = GetTransform().ToLocal(layer->GetTransform().Position()).y;
        height = std::max(*height, foot + (picture->Inner().max.y - layer->pivot.y) * tall);
    }
    return *height;
}

float BattleCharacterView::Leap() const {
    // What holds the itemPivot is lifted by the clips; when it sinks below its place, that counts
    // as 0.
    return itemPivot ? std::max(0.f, itemPivot->Parent()->GetTransform().LocalPosition().y) : 0;
}

void BattleCharacterView::SetInvolved(bool involved) {
    if (std::exchange(isInvolved, involved) == involved || !model) return;
    constexpr float shade = 0.62f, seconds = 0.2f;
    shading.Kill();
    // Starts from the brightness reached so far: called back at 0.8, it goes from there up to 1
    // without a jump.
    shading = Tween::Value(this, brightness, involved ? 1 : shade, seconds, [this](float light) {
        brightness = light;
        for (auto* picture : model->GetAllInChildren<Renderer>(true))
            if (picture->GetObject().name != "Flash") picture->values.Set("_Color", vec4(light, light, light, 1));
    });
    shading.Unscaled(); // nobody cheers in the shade while time stands still
}

// ---- motion

// The large cry deeper.
static const char* CryOf(const Character* hurt) {
    auto* foe = dynamic_cast<const Enemy*>(hurt);
    // Whoever isn't an Enemy cries like this; a null pointer ends here too, since dynamic_cast
    // passes it on.
    if (!foe) return "SlimeHurt";
    return foe->Brain()->enemyType == EnemyType::Elite || foe->Brain()->enemyType == EnemyType::Boss ? "LargeFoeHurt"
                                                                                                     : "FoeHurt";
}

// The sound comes at once, even when wait holds the motion back until the current one has ended.
void BattleCharacterView::PlayAnimation(DeravAnimations animation, float time, bool wait) {
    switch (animation) {
    case DeravAnimations::takeDamage: AudioSystem::TriggerEvent(CryOf(character.Get())); break;
    case DeravAnimations::shieldDamage: AudioSystem::TriggerEvent("ShieldHit"); break;
    case DeravAnimations::breakShield: AudioSystem::TriggerEvent("ShieldBreak"); break;
    default: break;
    }
    StartTask(AnimationEnd(time, wait, animation));
}

// The one timer of a fighter: a newer motion takes it over.
Task<> BattleCharacterView::AnimationEnd(float seconds, bool wait, DeravAnimations next) {
    if (wait) co_await Ended(animationEnd);
    if (anim) anim->SetTrigger(NameOf(next));
    // A timer that is stopped never raises its event, so overlapping motions end once: if one of 1
    // second is cut off after 0.4 by one of 0.5, OnAnimationEnd comes at 0.9. Only EndAfter is
    // kept in animationEnd, so this task doesn't stop itself.
    StopTask(animationEnd);
    animationEnd = StartTask(EndAfter(seconds));
}

Task<> BattleCharacterView::EndAfter(float seconds) {
    co_await Seconds(seconds);
    OnAnimationEnd.Raise();
}

// Returns the length of the clip, or 0 where there is none. The end of the motion doesn't depend
// on it: the timer runs for DelayAnimationEnd plus time, so 0.3 and 0.5 make 0.8 seconds.
float BattleCharacterView::PlayAnimation(const ItemAction& action, float time) {
    float length = 0;
    auto& set = action.AnimationOverrideControllerName;
    if (!set.empty() && anim) {
        auto own = set + "_" + character->CharacterName();
        auto found = lookupTableAnimator.find(own);
        // Looks for the set made for this character, then for the common set, then takes
        // ownController. The answer is kept under the character's key whichever it was, so a
        // missing set is searched for only once.
        if (found == lookupTableAnimator.end()) {
            auto controller = Definitions::Find<AnimatorController>("ItemsAnimations/" + own);
            if (!controller) controller = Definitions::Find<AnimatorController>("ItemsAnimations/" + set);
            found = lookupTableAnimator.emplace(own, controller ? controller : ownController).first;
        }
        anim->SetController(found->second);
        anim->SetTrigger("action");
        if (auto* clip = found->second->FindClip(set)) length = clip->Length();
        if (currentItemView && currentItemView->anim) currentItemView->anim->SetTrigger("action");
    }
    // Needed for actions without a clip, too: it also forgets the goal of the last strike, unless
    // a leap is still under way.
    AimAt(action);
    // Among flying items, those with skipDespawn leave the hand themselves; for others at most the
    // element flies.
    bool isThrown = action.flies && currentItemView && currentItemView->skipDespawn;
    if (isThrown) StartTask(Throw(GoalOf(action), time));
    StopTask(animationEnd);
    animationEnd = StartTask(EndAfter(action.DelayAnimationEnd + time));
    if (action.animationSoundEvent) PlaySFX(action.animationSoundEvent, Misses(action));
    // What is thrown at one brings its element along; of a blast the others must see it come.
    if (action.flies && !action.self && action.Damage() > 0 && (!isThrown || action.aoe)) SendElement(action, time);
    return length;
}

// An element without a template sends nothing. The goal is fixed at the start, and what flies has
// no parent, so it doesn't follow the fighter when he moves.
void BattleCharacterView::SendElement(const ItemAction& action, float seconds) {
    auto path = "Effects/Flights/" + std::string(NameOf(action.element));
    if (!itemPivot || !Object::HasTemplate(path)) return;
    // A single target may be null, which the loop skips.
    for (auto* target : action.aoe ? character->targets : std::vector{character->Target}) {
        if (!target || !target->View) continue;
        auto* flying = Object::Instantiate(path);
        vec3 from = itemPivot->GetTransform().Position();
        vec3 to = target->View->GetTransform().ToWorld(vec3(0, target->View->Height() / 2, 0));
        // At least 0.1 seconds, so that an action with time 0 still shows its flight.
        Tween::Move(flying, to, std::max(seconds, 0.1f)).From(from).Ease(Ease::InQuad).OnComplete(flying, [flying] {
            flying->Destroy();
        });
    }
}

void BattleCharacterView::Celebrate() {
    if (anim) anim->SetTrigger("win");
}
void BattleCharacterView::StopCelebrating() {
    if (anim) anim->SetTrigger("idle");
}

void BattleCharacterView::DropPrize() { StartTask(Prize()); }

Task<> BattleCharacterView::Prize() {
    // Fall hides the model once the death burst is seen; the prize comes after that, or at once
    // when there is no model.
    co_await Until([this] { return !model || !model->IsActive(); });
    Object::Instantiate("Effects/Prize", &GetObject());
    for (int i = 0; i < 4; i++) {
        AudioSystem::TriggerEvent("OnCoinReached");
        // In real time, so that slow motion doesn't stretch the row of coins: they sound at 0,
        // 0.12, 0.24 and 0.36 seconds.
        co_await UnscaledSeconds(0.12f);
    }
}

// Nothing is heard to hit whoever is about to dodge.
bool BattleCharacterView::Misses(const ItemAction& action) const {
    // A blast is heard to hit even when somebody in it dodges.
    if (action.self || action.aoe || !character->Target) return false;
    return HasStatus(character->Target->currentStats->statusEffects, StatusType::Dodge);
}

void BattleCharacterView::DodgeAnimation() {
    AudioSystem::TriggerEvent("OnDodge");
    if (auto* word = MakeCounter()) word->Say(LocalizedText{"StatusEffects", "Dodge_name"}.Text());
    if (anim) anim->SetTrigger("dodge");
    if (!model) return;
    // Away from whom it faces, who may stand on either side.
    float lean = GetTransform().Forward().x > 0 ? 14 : -14;
    // Two loops of 0.1 seconds lead there and back, so the model ends at 0. Starting from 0 keeps
    // a dodge that interrupts another from adding up.
    Tween::MoveLocalX(model, -0.2f, 0.1f).From(0).Ease(Ease::OutCubic).Loops(2, Loop::YoYo);
    Tween::Rotate(model, lean, 0.1f).From(0).Ease(Ease::OutCubic).Loops(2, Loop::YoYo);
}

// The slowest of its statuses counts.
void BattleCharacterView::ShowIdleSpeed(const CharacterStats& stats) {
    // Empty until a status has a speed: 0.5 and 0.8 give 0.5, none gives 1. A lone 1.5 stays 1.5,
    // which starting from 1 would cut down.
    std::optional<float> slowest;
    for (auto& status : stats.statusEffects)
        if (auto speed = status->IdleSpeed()) slowest = std::min(*speed, slowest.value_or(*speed));
    if (anim) anim->SetFloat("idleSpeedMultiplier", slowest.value_or(1));
}

void BattleCharacterView::PlaySFX(Shared<AnimationSoundEvent> sounds, bool misses) {
    // The sounds of the former action stop even when the new one brings none.
    StopTask(actionSounds);
    if (sounds->animationEvents) actionSounds = StartTask(ActionSounds(std::move(sounds), misses));
}

// Takes the sounds by value: the task keeps them alive while it waits, and moments refers into
// them. Clips and moments belong together by index, and whatever is left over on either side is
// ignored.
Task<> BattleCharacterView::ActionSounds(Shared<AnimationSoundEvent> sounds, bool misses) {
    float before = 0;
    auto& moments = sounds->animationEvents->timeInSeconds;
    for (size_t i = 0; i < moments.size() && i < sounds->audioClips.size(); i++) {
        if (misses && moments[i] > 0) break; // the swing is heard, the hit is not
        // The moments count from the start of the action and must ascend, while each wait is only
        // the gap: 0, 0.2 and 0.5 wait 0, 0.2 and 0.3 seconds.
        co_await Seconds(moments[i] - before);
        before = moments[i];
        if (auto* take = sounds->audioClips[i].GetRandom())
            AudioSystem::Play(take->audioClip, take->volumen, Chance::Range(take->pitchMin, take->pitchMax), false);
    }
}

// ---- what it holds

void BattleCharacterView::SpawnItem(Item& item) {
    if (!itemPivot || !item.itemInfo || !item.itemInfo->model) return;
    // One object for each ItemID, hidden and used again rather than destroyed. If none could be
    // made, the entry stays empty and the next call tries again.
    auto& made = itemPool[item.itemInfo->ItemID];
    if (!made) {
        auto* object = item.itemInfo->model.TryInstantiate(itemPivot.Get());
        if (!object) return;
        made = object->Get<ItemToSpawn>();
        // One template serves every item that is drawn as its own picture.
        for (auto* picture : object->GetAllInChildren<SpriteRenderer>(true))
            if (!picture->sprite)
                picture->sprite = item.itemInfo->sprite,
                picture->color = Lerp(item.itemInfo->spriteTint, {1, 1, 1, 1}, sunlight);
    }
    if (!made) return;
    // A farewell still pending for the last item would take this one away.
    StopTask(itemLeaves);
    // The same item drawn again isn't sent off; PutInHand ends its fading and shows it whole.
    if (currentItemView && currentItemView != made) DespawnCurrentItem();
    currentItemView = made;
    // Only after DespawnCurrentItem, which brings the own weapon back.
    if (ownWeapon) ownWeapon->SetActive(false);
    auto& view = *made;
    PutInHand(view);
    if (view.skipSpawn) return;
    // PutInHand has just shown it whole; it must be gone before it fades in.
    view.Show(0);
    Tween::MoveLocalY(view, 0, 0.15f).From(0.6f).Ease(Ease::OutQuad);
    Tween::Value(view, 0.f, 1, 0.25f, [&view](float share) { view.Show(share); }).Ease(Ease::Linear);
    WindUp();
}

// Undoes whatever the last use left behind. A throw ends with the thing turned, hidden and no
// longer in the hand, and a farewell ends with it raised and faded. The old tweens go first, or
// they would go on moving and hiding it.
void BattleCharacterView::PutInHand(ItemToSpawn& thing) {
    Tween::KillAll(thing);
    thing.GetObject().SetParent(itemPivot.Get(), false);
    thing.GetTransform().SetLocalPosition(vec3(0));
    thing.GetTransform().SetLocalRotation(quat(1, 0, 0, 0));
    thing.Show(1);
    thing.GetObject().SetActive(true);
}

void BattleCharacterView::WindUp() {
    if (anim) anim->SetTrigger("windUp");
}

Task<> BattleCharacterView::DespawnItemAfter(float seconds) {
    co_await Seconds(seconds);
    DespawnCurrentItem();
}

// With a delay it only sets the timer, and a newer call replaces an older one. Without one the
// item leaves now, and nothing happens if the hand is empty.
void BattleCharacterView::DespawnCurrentItem(float delay) {
    StopTask(itemLeaves);
    if (delay > 0) {
        itemLeaves = StartTask(DespawnItemAfter(delay));
        return;
    }
    // Emptied at once, not when the fading ends: a throw still in its swing compares with
    // currentItemView and then lets the thing be.
    auto leaving = std::exchange(currentItemView, {});
    if (!leaving) return;
    if (ownWeapon) ownWeapon->SetActive(true);
    auto& view = *leaving;
    Tween::KillAll(view);
    auto hide = [&view] { view.GetObject().SetActive(false); };
    // Such things vanish without rising and fading.
    if (view.skipDespawn) return hide();
    Tween::MoveLocalY(view, 0.75f, 0.1f).Ease(Ease::Linear);
    Tween::Value(view, 1.f, 0, 0.5f, [&view](float share) { view.Show(share); })
        .Ease(Ease::Linear)
        .OnComplete(&view, hide);
}

// ---- what happens to it

void BattleCharacterView::LateUpdate() {
    // Once it is down, UpdateView would bring back the particles that Die has cleared, and
    // StepToStrike would pull at the model while ThrowBack moves it.
    if (!character || isDown) return;
    UpdateView(*character->currentStats);
    StepToStrike();
}

void BattleCharacterView::UpdateView(const CharacterStats& stats) {
    ShowIdleSpeed(stats);
    auto held = [&](StatusType type) { return HasStatus(stats.statusEffects, type); };
    // Only when it changes, since this runs every frame.
    if (held(StatusType::Petrify) != isStone) TurnToStone(!isStone);
    for (auto& [type, particles] : currentParticlesRunning)
        if (particles && particles->IsPlaying() && !held(type)) particles->Stop();
    if (!statusParticles) return;
    for (auto& status : stats.statusEffects) {
        // Makes an empty entry for a type seen for the first time, which is why the loop above
        // checks for null.
        auto& particles = currentParticlesRunning[status->StatusType()];
        if (particles) {
            if (!particles->IsPlaying()) particles->Play();
        } else if (status->StatusParticle) {
            if (auto* made = status->StatusParticle.TryInstantiate(statusParticles.Get())) {
                particles = made->GetInChildren<ParticleSystem>(true);
                // What floats at the head says at which share of the fighter's height.
                auto& place = made->GetTransform();
                // A share of 0.9 on a fighter 2 units high puts it at 1.8, above the middle of its
                // feet. At 0 or below it stays where its template has it.
                if (float share = place.LocalPosition().y; share > 0)
                    place.SetPosition(GetTransform().ToWorld(vec3(0, share * Height(), 0)));
            }
        }
        status->AfterUpdatingCharacterView(*character);
    }
}

void BattleCharacterView::TurnToStone(bool stone) {
    // Noted even without a model, else UpdateView would call this again every frame.
    isStone = stone;
    if (!model) return;
    for (auto* picture : model->GetAllInChildren<Renderer>(true)) {
        if (stone) {
            picture->values.Set("_DesaturateProgress", 0.f);
            picture->values.Set("_DesaturateCenter", vec4(0, -100, 0, 0));
        } else picture->values.Remove("_DesaturateProgress");
    }
}

// Null when there is no camera, no template or no panel to put it beside; callers must check.
StatusCounterUI* BattleCharacterView::MakeCounter() const {
    auto* camera = Camera::Main();
    if (!camera || !statusCounter || !character || !character->UIView) return nullptr;
    auto* made = statusCounter.TryInstantiate(character->UIView->GetObject().Parent());
    if (!made) return nullptr;
    // Beside the face, and below the panel.
    auto& own = GetTransform();
    // The offset grows with the fighter: at size 2 it is 0.68 to the right and 0.6 up. It follows
    // the world's axes, so it doesn't swing round when the fighter turns.
    vec3 place = own.Position() + vec3(0.34f, 0.3f, 0) * glm::length(vec3(own.Matrix()[1]));
    // The counter hangs beside the panel, so its place is given in screen coordinates.
    made->GetTransform().SetPosition(vec3(camera->ToScreen(place), 0));
    return made->Get<StatusCounterUI>();
}

void BattleCharacterView::ShowStatusCounter(float damage, bool isPositive, float effectiveness, bool shieldDamage) {
    auto* counter = MakeCounter();
    if (!counter) return;
    counter->Setup(damage, isPositive, effectiveness, shieldDamage);
    // The sign tells a loss from a healing; blows to the shield and a damage of 0 show neither
    // stars nor healing.
    if (damage < 0 && !shieldDamage) ShowImpact();
    if (damage > 0 && !shieldDamage) Object::TryInstantiate("Effects/Healing", &GetObject());
}

void BattleCharacterView::ShowImpact() {
    auto* stars = impact ? impact.TryInstantiate(&GetObject()) : nullptr;
    if (stars) Tween::Wait(stars, 1).OnComplete(&stars->GetTransform(), [stars] { stars->Destroy(); });
}

void BattleCharacterView::SetupNewMaterial(const Shared<Material>& material) {
    if (!model) return;
    for (auto* picture : model->GetAllInChildren<Renderer>(true))
        if (picture->GetObject().name != "Flash") picture->SetMaterial(material);
}

// Call it when the fighter already has its final place and size, for both are read here as the
// goals of the tweens. With outOf it leaps out of that one and the landing particles wait for its
// arrival; without, they come at once.
void BattleCharacterView::Arrive(const BattleCharacterView* outOf) {
    Height(); // is measured as long as there is something to measure
    vec3 place = GetTransform().Position();
    auto land = [place] { BattleManager::Instance()->enemyBattleManager->PlaySpawnEnemyParticle(place); };
    Tween::Scale(this, GetTransform().LocalScale(), 0.5f).From(0);
    if (!outOf) return land();
    Tween::Move(this, place, 0.5f).From(outOf->GetTransform().Position()).Jump(1).OnComplete(this, land);
}

// The rest of its own action falls silent with it.
void BattleCharacterView::OnDied(::Character*) { StopTask(actionSounds); }
