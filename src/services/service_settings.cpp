/*
 * Looks up the published settings, and falls back to an empty object that lives as long as the
 * program, so callers can test an address without checking for null first.
 */
#include "services/service_settings.h"

REFLECTION(TimeServiceAddress, void, address, field)
REFLECTION_TYPE(ServiceSettings, Definition, connectivityAddress, backendAddress, timeServices, surveyAddress,
                surveyCommentField, surveyStarsField, reportAddress, reportedByField, reportTargetField,
                reportMessageField, adsGameId, rewardedVideoPlacementId)

const ServiceSettings& ServiceSettings::Get() {
    static const ServiceSettings none;
    auto settings = Definitions::Find<ServiceSettings>("ServiceSettings");
    return settings ? *settings : none;
}
