// A bubble that answers a touch: why something can't be used, what it is. It stands above what was touched, all of
// it on the screen, lets every finger through, and goes with the next one or the back key.
#pragma once

#include "engine/object.h"
#include "engine/text/texts.h"

class Label;
class Selectable;

class Hint : public Component {
public:
    REFLECTED_TYPE(Hint)

    // Seconds. What explains itself under a resting finger stays after a tap as short as this.
    static constexpr double shortTap = 0.4;

    // From a template of its own, to be filled in. There is one at a time; none in scenes without dialogs.
    static Hint* Open(Object& about, std::string_view templatePath);
    static void Say(Object& about, const LocalizedText& text);
    static void SayText(Object& about, const std::string& text); // in the language of the moment
    static const Object* CurrentlyAbout();                       // or none

protected:
    void Start() override;
    void Update() override;
    void LateUpdate() override;

private:
    void Close();

    static inline Ref<Hint> current;
    Ref<Label> label;
    Ref<Object> about;
    double opened = 0;
    bool wasInSight = false; // what it is about may still be sliding in
};

// Says it whenever the object is tapped.
void Explain(Object& object, const LocalizedText& text);

// A control can't be used as long as there is a reason; a tap on it tells which.
void LockWith(Selectable& control, const LocalizedText& reason);
LocalizedText GoldMissing(float price, float gold); // a reason; none for who has enough
