#pragma once

class RecordLists;

void addCatalogueLists(RecordLists &lists);
