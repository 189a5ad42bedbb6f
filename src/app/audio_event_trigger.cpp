#include "app/audio_event_trigger.h"

#include "app/audio_system.h"

REFLECTION_TYPE(AudioEventTrigger, Component, eventName)

void AudioEventTrigger::OnEnable() { StartRoutine(Trigger()); }

Task<> AudioEventTrigger::Trigger() {
    co_await NextFrame(); // when a scene wakes, its sounds don't stand yet
    AudioSystem::TriggerEvent(eventName);
}
