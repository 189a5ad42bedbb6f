// Where the game finds servers of its own, and what it is called there. Whoever publishes the game
// fills in assets/data/ServiceSettings.json; a service without an address is the platform's, or not available.
#pragma once

#include "engine/definition.h"

// Answers a request with a JSON object that holds the UTC time as a text.
struct TimeServiceAddress {
    std::string address;
    std::string field; // that holds it

    REFLECTED(TimeServiceAddress)
};

class ServiceSettings : public Definition {
public:
    REFLECTED_TYPE(ServiceSettings)

    std::string connectivityAddress;              // answers a GET with 204; without one the platform is asked
    std::string backendAddress;                   // "/random/seed" there is the day's seed; the same
    std::vector<TimeServiceAddress> timeServices; // asked in this order
    std::string surveyAddress, surveyCommentField, surveyStarsField;                   // a web form
    std::string reportAddress, reportedByField, reportTargetField, reportMessageField; // another one
    std::string adsGameId, rewardedVideoPlacementId;

    static const ServiceSettings& Get();
};
