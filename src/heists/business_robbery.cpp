#include "heists/business_robbery.h"

namespace game {

void BusinessRobbery::CreateHeist() { Unbuilt("BusinessRobbery::CreateHeist"); }
void BusinessRobbery::RemoveHeist() { Unbuilt("BusinessRobbery::RemoveHeist"); }
void BusinessRobbery::MakeHeistAvailable() { Unbuilt("BusinessRobbery::MakeHeistAvailable"); }
void BusinessRobbery::MakeHeistUnavailable() { Unbuilt("BusinessRobbery::MakeHeistUnavailable"); }
void BusinessRobbery::ForceEndHeist() { Unbuilt("BusinessRobbery::ForceEndHeist"); }
void BusinessRobbery::OnElementCreated(Ref<SpecialObject>) { Unbuilt("BusinessRobbery::OnElementCreated"); }
void BusinessRobbery::StartHeist() { Unbuilt("BusinessRobbery::StartHeist"); }
void BusinessRobbery::EndHeist() { Unbuilt("BusinessRobbery::EndHeist"); }
void BusinessRobbery::OnWantedEscape(bool) { Unbuilt("BusinessRobbery::OnWantedEscape"); }

}
