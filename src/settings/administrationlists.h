#pragma once

class RecordLists;

void addAdministrationLists(RecordLists &lists);
