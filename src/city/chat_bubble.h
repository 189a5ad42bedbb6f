// What the slimes of the city have to say.
#pragma once

#include "engine/object.h"

class Label;
class TalkingDerav;

// Some lines of the table ChatBubbles: "chat_bubble_tavern_1" and so on.
struct ChatBubbleData {
    std::string key;
    int count = 0;
};

class ChatBubble : public Component {
public:
    REFLECTED_TYPE(ChatBubble)

    // Rises, writes one line of all these, and is gone after that time.
    void SpawnAnimationChatBubble(TalkingDerav& newSpeaker, const std::vector<ChatBubbleData>& lines,
                                  float destroyTime);
    static bool IsAnybodyTalking() { return bool(latest); }

protected:
    void LateUpdate() override; // above its speaker, and clear of the buttons

private:
    Task<> Write(std::string line);

    static inline Ref<ChatBubble> latest;
    Ref<TalkingDerav> speaker;
    Ref<RectTransform> place;
    Ref<Object> body;
    Ref<RectTransform> tail; // points at the speaker
    Ref<Label> chatBubbleLabel;
    float textSpeed = 0.03f; // seconds for a step of so many letters
    int lettersToShow = 1;
};

// Beside a slime: lets it talk now and then, while the camera stands before its building.
class TalkingDerav : public Component {
public:
    REFLECTED_TYPE(TalkingDerav)

    float buttonsWidth = 0; // along the right edge of the screen, in front of its building

    bool IsHeard() const;
    vec2 BubblePlace() const; // on the screen

protected:
    void Start() override { StartTask(Talk()); }

private:
    Task<> Talk();

    TemplateRef chatBubbleTemplate;
    vec3 offsetSpawn{0, 1.2f, 0};
    std::string placeTextKey; // of its place ...
    int count = 0;            // ... and how many lines there are
    float minSeconsToSpawnAChatBubble = 2, maxSeconsToSpawnAChatBubble = 5;
    float minSeconsDelayAChatBubble = 4, maxSeconsDelayAChatBubble = 9;
};
